#pragma once

#include "host/lua/ClassLookup.h"

#include <fmt/format.h>

// Writes each property of a class's own table, reads it back, and looks whether another getter has moved:
//
//     EXPECT_EQ(run(eachPair(
//         Camera::Type, "SceneNode.SceneNode('c'):AddComponent('Camera')",
//         {.values = "depth = -3, targetTexture = texture",
//          .linked = "viewportRect pixelRect aspectRatio, fieldOfView projectionMatrix"})), "");
//
// `make` is a Lua expression that is evaluated anew for each property; for static ones it names the class.
// Numbers, truth values, enumerations, texts, vectors, rotations and colours get a value by themselves.
struct PairOptions {
    std::string_view values;  // of the others, and where that one won't do; as in a Lua table
    std::string_view linked;  // groups that may move together, with commas between them
    std::string_view skipped; // those that don't read back what was written, or change by themselves
};

inline constexpr std::string_view pairsScript = R"lua(
local function text(value)
    if type(value) == 'table' and not getmetatable(value) then
        local parts = {}
        for i = 1, table.maxn(value) do parts[i] = text(value[i]) end
        return '{' .. table.concat(parts, ' ') .. '}'
    end
    if type(value) == 'number' then return ('%.4f'):format(value) end
    if type(value) ~= 'userdata' then return tostring(value) end
    local name = value:ToString()
    return value.GetInstanceID and name .. value:GetInstanceID() or name
end
local function read(object, property)
    local getter = object['expand_get_' .. property.name] or object['get_' .. property.name]
    return text{select(2, pcall(getter, not property.static and object or nil))}
end
local function another(object, property) -- the setter's prefix, and its arguments
    local kind, now = property.type, object['get_' .. property.name](object)
    local floats = {Vector2 = 2, Vector3 = 3, Vector4 = 4, Color = 4, Rect = 4}
    if kind == 'Quaternion' then return 'expand_set_', {0.5, 0.5, 0.5, 0.5} end
    if floats[kind] then return 'expand_set_', {unpack({0.125, 0.25, 0.5, 0.75}, 1, floats[kind])} end
    if type(now) == 'boolean' then return 'set_', {not now} end
    if kind == 'String' then return 'set_', {'other'} end
    if kind == 'Single' or kind == 'Double' then return 'set_', {now == 0.25 and 0.5 or 0.25} end
    for _, value in ipairs(property.members) do if value ~= now then return 'set_', {value} end end
    if type(now) == 'number' then return 'set_', {now == 1 and 2 or 1} end
end
local function has(list, name) return (' ' .. list .. ' '):find('%s' .. name .. '%s') end
local function areLinked(a, b)
    for group in linked:gmatch('[^,]+') do if has(group, a) and has(group, b) then return true end end
end

local faults, written = {}, 0
local function try(property)
    local object, before, name = make(), {}, property.name
    local prefix, value = 'set_', {values[name]}
    if values[name] == nil then prefix, value = another(object, property) end
    if not prefix then error('the test must give it a value', 0) end
    for _, other in ipairs(properties) do before[other] = read(object, other) end
    if property.static then object[prefix .. name](unpack(value)) else object[prefix .. name](object, unpack(value)) end
    local got = text{object[prefix:gsub('set', 'get') .. name](object)}
    if got ~= text(value) then error('wrote ' .. text(value) .. ', read ' .. got, 0) end
    for _, other in ipairs(properties) do
        if other ~= property and not has(skipped, other.name) and not areLinked(name, other.name)
                and read(object, other) ~= before[other] then
            faults[#faults + 1] = name .. ' moves ' .. other.name
        end
    end
end
for _, property in ipairs(properties) do
    if property.writable and not has(skipped, property.name) then
        written = written + 1
        local ok, fault = pcall(try, property)
        if not ok then faults[#faults + 1] = property.name .. ': ' .. fault end
    end
end
return written > 0 and table.concat(faults, '\n') or 'there is nothing to write'
)lua";

// A chunk that returns what is wrong, a line each.
inline std::string eachPair(const TypeInfo& type, std::string_view make, const PairOptions& options = {}) {
    using namespace LuaInterface;
    const ClassTable* table = LuaStatic::tableOf(type);
    if (!table) return "return 'the class has no table in this state'";
    std::string properties;
    for (const Row& getter : table->rows) {
        if (getter.kind != Row::Getter) continue;
        const std::string name = getter.name.substr(4);
        bool writable = false;
        for (const Row& row : table->rows) writable |= row.name == "set_" + name;
        const TypeInfo& kind = getter.shape ? getter.shape->result() : Object::Type;
        std::string members;
        if (kind.base == &LuaEnum::Type)
            LuaEnum::tableOf(kind).forEach([&](auto, auto value) { members += std::to_string(value) + ","; });
        properties +=
            fmt::format("{{name = '{}', type = '{}', static = {}, writable = {}, members = {{{}}}}},", name,
                        kind.shortName(), getter.isStatic, writable, members);
    }
    return fmt::format("local function make() return {} end "
                       "local properties, values, linked, skipped = {{{}}}, {{{}}}, [[{}]], [[{}]] {}",
                       make, properties, options.values, options.linked, options.skipped, pairsScript);
}
