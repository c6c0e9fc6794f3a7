#pragma once

#include <string_view>

// The smallest vector and rectangle classes that the host can live with; a game's own can do more.
inline constexpr std::string_view vectorScript = R"(
local function class(kind, ...)
    local names, meta = {...}, {__wlua_sp_type = kind}
    meta.__eq = function(a, b)
        for _, n in ipairs(names) do if a[n] ~= b[n] then return false end end
        return true
    end
    meta.__tostring = function(v)
        local parts = {}
        for i, n in ipairs(names) do parts[i] = tostring(v[n]) end
        return kind .. '(' .. table.concat(parts, ', ') .. ')'
    end
    return function(...)
        local v = setmetatable({}, meta)
        for i, n in ipairs(names) do v[n] = select(i, ...) or 0 end
        return v
    end
end
_Vector2Ctor_ = class('Vector2', 'x', 'y')
_Vector3Ctor_ = class('Vector3', 'x', 'y', 'z')
_Vector4Ctor_ = class('Vector4', 'x', 'y', 'z', 'w')
_RectCtor_ = class('Rect', 'x', 'y', 'width', 'height')
v2, v3, v4, rect = _Vector2Ctor_, _Vector3Ctor_, _Vector4Ctor_, _RectCtor_
)";
