/*
 * Filters the sound requests of clips and passes the rest to a Lua callback. Requests arrive as
 * the message OnAnimationSound.
 */
#include "animation/AnimationSoundHandler.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/lua/Callback.h"
#include "util/object/Message.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace OmbraAssist {

constexpr Message soundHandlerMessages[]{
    message<&AnimationSoundHandler::OnAnimationSound>("OnAnimationSound")};
constinit TypeInfo AnimationSoundHandler::Type{describe<AnimationSoundHandler, ScriptBehaviour>(
    "OmbraAssist.AnimationSoundHandler", soundHandlerMessages)};

void AnimationSoundHandler::SetHandler(LuaRegistryRef callback, LuaRegistryRef callbackParameter) {
    m_run.callback = std::move(callback);
    m_run.parameter = std::move(callbackParameter);
}

void AnimationSoundHandler::OnAnimationSound(std::string_view soundName) {
    const int frame = Engine::current().time.frameCount;
    const auto repeats = [&](const Sound& sound) {
        // A sound from frame 10 blocks its repeats in frames 10 and 11, but not in 12. A dropped
        // repeat doesn't extend this, since it isn't recorded.
        return sound.name == soundName && sound.frame + 1 >= frame;
    };
    if (!m_run.functionEnabled || repeats(m_run.last) || repeats(m_run.beforeLast)) return;
    // Recorded before the call, so a callback that asks for the same sound again is dropped too.
    m_run.beforeLast = std::exchange(m_run.last, {std::string(soundName), frame});

    const bool isNil = m_run.callback.hasRef() && !m_run.callback.hasNonNilRef(); // called too, and logged
    if (!wLua::L || !(isNil || m_run.callback.hasValue())) return;
    wLua::L->protect([&](lua_State* L) {
        for (const LuaRegistryRef* value : {&m_run.callback, &m_run.parameter})
            value->hasNonNilRef() ? value->PushValue(L) : lua_pushnil(L);
        // The 1 stands for the parameter; the callback below it isn't an argument.
        lua_call(L, 1 + pushAll(L, soundName, sceneNode()), 0);
    });
}

} // namespace OmbraAssist
