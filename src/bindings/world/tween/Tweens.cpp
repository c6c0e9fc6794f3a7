/*
 * Lets Lua start and stop tweens on scene nodes. A tween is started either with a target and a
 * duration, or with a table of options, which LuaValue<Tween::Options> reads pair by pair through
 * objectOnTop() and setOption(). Both ways end in Tween::start. A wrong option raises an exception
 * that names it, before any tween starts.
 */
#include "engine/SceneNode.h"
#include "host/lua/Class.h"
#include "world/tween/Tween.h"

#include <fmt/format.h>

using namespace LuaInterface;
using OmbraEngine::SceneNode;

namespace {

// Never returns, so callers need no return after it. For duration and "a number" the text is: the
// tween's 'duration' must be a number.
[[noreturn]] void refuseOption(std::string_view name, std::string_view wanted) {
    throw ArgumentException(fmt::format("the tween's '{}' must be {}", name, wanted));
}

Tween::Value tweenValue(std::string_view name, Object* given) {
    // A Lua number arrives as a double and is narrowed to float.
    if (const double* number = unbox<double>(given)) return float(*number);
    if (const Vector3* vector = unbox<Vector3>(given)) return *vector;
    if (const Vector4* vector = unbox<Vector4>(given)) return *vector;
    if (const Color* color = unbox<Color>(given)) return *color;
    refuseOption(name, "a number, a vector or a colour");
}

// Null for a function, and for a table that is no vector.
Ref<Object> objectOnTop(lua_State* L) {
    const int top = lua_gettop(L);
    // luaL_getmetafield pushes the field when it finds one, so the settop below restores the
    // stack; the loop in read() relies on the value still being on top.
    const bool isVector = lua_istable(L, top) && luaL_getmetafield(L, top, "__wlua_sp_type");
    lua_settop(L, top);
    // lua_isstring is also true for numbers, so they pass here without a test of their own.
    return isVector || lua_isstring(L, top) || lua_isuserdata(L, top) ? GetValue(L, top).object : nullptr;
}

void setOption(Tween::Options& options, std::string_view name, Object* given) {
    const double* number = unbox<double>(given);
    const std::string* text = unbox<std::string>(given);
    if (name == "target") {
        options.target = tweenValue(name, given);
    } else if (name == "from") {
        options.from = tweenValue(name, given);
    } else if (name == "duration") {
        if (!number) refuseOption(name, "a number");
        options.duration = float(*number);
    } else if (name == "ease") {
        // Accepts whole numbers from 0 to EaseType::punch. 2.5 is floored to 2 and -1 is clamped
        // to 0; neither equals its original, so both are refused.
        if (!number || *number != std::clamp(std::floor(*number), 0.0, double(EaseType::punch)))
            refuseOption(name, "an EaseType");
        options.ease = EaseType(int(*number));
    } else if (name == "onUpdate" || name == "onFinish") {
        if (!text) refuseOption(name, "the name of a message");
        (name == "onUpdate" ? options.onUpdate : options.onFinish) = *text;
    } else {
        throw ArgumentException(fmt::format("a tween has no option '{}'", name));
    }
}

} // namespace

// Read as a Hashtable is. But what that refuses, such as a function, is refused by the name of its option.
template <> struct LuaInterface::LuaValue<Tween::Options> {
    static Tween::Options read(lua_State* L, int index) {
        luaL_checktype(L, index, LUA_TTABLE);
        // Needed because the loop pushes onto the stack: an index of -1 would soon mean the key
        // and no longer the table.
        index = absoluteIndex(L, index);
        Tween::Options options;
        bool hasTarget = false, hasDuration = false;
        // Popping just the value leaves the key on top, which lua_next needs to find the next
        // pair.
        for (lua_pushnil(L); lua_next(L, index); lua_pop(L, 1)) {
            const std::string name = GetValue(L, -2).object->ToString();
            setOption(options, name, objectOnTop(L).get());
            hasTarget |= name == "target";
            hasDuration |= name == "duration";
        }
        // An empty table is refused for its missing target, because that is tested first; duration
        // is named only when a target was given.
        if (!hasTarget || !hasDuration) refuseOption(hasTarget ? "duration" : "target", "given");
        return options;
    }
    static TypeInfo& type() { return LuaValue<Hashtable>::type(); }
};

namespace Bindings {

namespace {

// The short form: it passes a target and a duration and leaves the other options as Tween::Options
// sets them.
template <Tween::Kind Kind, class V> void tweenTo(SceneNode* node, V target, float duration) {
    Tween::start(node, Kind, {target, duration});
}

template <Tween::Kind Kind> void tweenBy(SceneNode* node, Tween::Options options) {
    Tween::start(node, Kind, std::move(options));
}

// Without a name nothing is stopped; stopping everything is the separate Stop entry.
void stopKind(std::optional<std::string_view> kind) {
    if (kind) Tween::Stop(Tween::kindNamed(*kind));
}

} // namespace

ClassTable tween() {
    using Kind = Tween::Kind;
    // Overloads get names of their own in Lua: the plain name takes a target and a duration, and
    // _2 takes the table. Value exists only with a table. Tween::Stop is overloaded, so overload<>
    // picks which one is meant.
    return Class<Tween>()
        .function<&tweenTo<Kind::Color, Color>>("Color")
        .function<&tweenBy<Kind::Color>>("Color_2")
        .function<&tweenTo<Kind::Move, Vector3>>("Move")
        .function<&tweenBy<Kind::Move>>("Move_2")
        .function<&tweenTo<Kind::Rotate, Vector3>>("Rotate")
        .function<&tweenBy<Kind::Rotate>>("Rotate_2")
        .function<&tweenTo<Kind::Scale, Vector3>>("Scale")
        .function<&tweenBy<Kind::Scale>>("Scale_2")
        .function<&tweenTo<Kind::Fade, float>>("Fade")
        .function<&tweenBy<Kind::Fade>>("Fade_2")
        .function<&tweenTo<Kind::Look, Vector3>>("Look")
        .function<&tweenBy<Kind::Look>>("Look_2")
        .function<&tweenBy<Kind::Value>>("Value")
        .function<overload<void (*)()>(&Tween::Stop)>("Stop")
        .function<&stopKind>("Stop_2")
        .function<overload<void (*)(SceneNode*)>(&Tween::Stop)>("Stop_3");
}

} // namespace Bindings
