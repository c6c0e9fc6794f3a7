/*
 * Makes the script tables for the two colour types. Color gets its constructor and ColorFromInt as
 * handwritten Lua functions, because their arguments are read straight from the stack. Its named
 * colours, channels and conversions are bound directly.
 */
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// A copy of a colour, or up to four numbers. The last one stands for those that are missing, but three make
// an opaque colour.
Color givenColor(lua_State* L) {
    // A userdata in first place is taken to be a colour, and any further arguments are ignored.
    if (lua_isuserdata(L, 1)) return LuaValue<Color>::read(L, 1);
    const int count = lua_gettop(L);
    if (count == 0) return {};
    // Clamping the index to count repeats the last argument: (0.5) gives 0.5 in all four channels,
    // and (1, 0) gives 1, 0, 0, 0. With (1, 0, 0) the fourth channel is 1 instead. Arguments after
    // the fourth are not read, and one that is not a number counts as 0.
    const auto channel = [&](int index) { return float(lua_tonumber(L, std::min(index, count))); };
    return {channel(1), channel(2), channel(3), count == 3 ? 1 : channel(4)};
}

// By hand, since these two have no twins.
int newColor(lua_State* L) { return LuaValue<Color>::push(L, givenColor(L)); }
int ColorFromInt(lua_State* L) {
    // The unsigned type keeps the top bit as part of the value and not as a sign. A missing
    // argument is read as 0.
    return LuaValue<Color>::push(L, Color::ColorFromInt(toInteger<std::uint32_t>(lua_tonumber(L, 1))));
}

} // namespace

ClassTable color() {
    // gray and grey share one getter. The named colours have no setter, so scripts cannot redefine
    // them, while the four channels of a colour are writable.
    return Class<Color>()
        .raw<&newColor>("Color", true)
        .raw<&ColorFromInt>("ColorFromInt", true)
        .staticProperty<&Color::black>("black")
        .staticProperty<&Color::blue>("blue")
        .staticProperty<&Color::transparent>("transparent")
        .staticProperty<&Color::cyan>("cyan")
        .staticProperty<&Color::gray>("gray")
        .staticProperty<&Color::gray>("grey")
        .staticProperty<&Color::green>("green")
        .staticProperty<&Color::magenta>("magenta")
        .staticProperty<&Color::red>("red")
        .staticProperty<&Color::white>("white")
        .staticProperty<&Color::yellow>("yellow")
        .field<&Color::r>("r")
        .field<&Color::g>("g")
        .field<&Color::b>("b")
        .field<&Color::a>("a")
        .property<&Color::gamma>("gamma")
        .property<&Color::linear>("linear")
        .property<&Color::grayscale>("grayscale")
        .method<&Color::ToString>("ToString");
}

ClassTable color32() {
    return Class<Color32>()
        .reflectOnly()
        .field<&Color32::r>("r")
        .field<&Color32::g>("g")
        .field<&Color32::b>("b")
        .field<&Color32::a>("a");
}

} // namespace Bindings
