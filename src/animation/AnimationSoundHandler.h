#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/lua/LuaRegistryRef.h"

namespace OmbraAssist {

// Hands the sounds that clips ask for to a script. Clips that are blended ask for the same one at nearly the
// same time: a repeat of the last two, within this frame and the one before, is dropped.
class AnimationSoundHandler final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool functionEnabled() const { return m_run.functionEnabled; }
    void setFunctionEnabled(bool enabled) { m_run.functionEnabled = enabled; }

    // The callback gets the parameter, the sound's name and the node.
    void SetHandler(LuaInterface::LuaRegistryRef callback, LuaInterface::LuaRegistryRef callbackParameter);
    void ClearHandler() { SetHandler({}, {}); }

    void OnAnimationSound(std::string_view soundName);

protected:
    void letGo() override { ClearHandler(); }

private:
    struct Sound {
        std::optional<std::string> name;
        int frame = 0;
    };
    struct Run {
        bool functionEnabled = true;
        LuaInterface::LuaRegistryRef callback, parameter;
        Sound last, beforeLast;
    };
    BeginsAnew<Run> m_run;
};

} // namespace OmbraAssist
