-- Vectors. The host makes them through the three constructors below, and knows them by __wlua_sp_type.

local sqrt = math.sqrt

local function vectorClass(kind, names)
    local class = {}
    local meta = {__index = class, __wlua_sp_type = kind}

    local function new(...)
        local v = setmetatable({}, meta)
        for i = 1, #names do v[names[i]] = select(i, ...) or 0 end
        return v
    end

    -- Applies f to each component of one or two vectors, or of a vector and a number.
    local function map(f, a, b)
        local v = setmetatable({}, meta)
        for _, name in ipairs(names) do v[name] = f(a[name], type(b) == 'table' and b[name] or b) end
        return v
    end

    function meta.__add(a, b) return map(function(x, y) return x + y end, a, b) end
    function meta.__sub(a, b) return map(function(x, y) return x - y end, a, b) end
    function meta.__mul(a, b)
        if type(a) == 'number' then a, b = b, a end
        return map(function(x, y) return x * y end, a, b)
    end
    function meta.__unm(a) return a * -1 end
    function meta.__eq(a, b)
        for _, name in ipairs(names) do if a[name] ~= b[name] then return false end end
        return true
    end
    function meta.__tostring(v)
        local parts = {}
        for i, name in ipairs(names) do parts[i] = ('%.2f'):format(v[name]) end
        return '(' .. table.concat(parts, ', ') .. ')'
    end

    function class:dot(other)
        local sum = 0
        for _, name in ipairs(names) do sum = sum + self[name] * other[name] end
        return sum
    end
    function class:length() return sqrt(self:dot(self)) end
    return new
end

_Vector2Ctor_ = vectorClass('Vector2', {'x', 'y'})
_Vector4Ctor_ = vectorClass('Vector4', {'x', 'y', 'z', 'w'})
_Vector3Ctor_ = vectorClass('Vector3', {'x', 'y', 'z'})

return {Vector2 = _Vector2Ctor_, Vector3 = _Vector3Ctor_, Vector4 = _Vector4Ctor_}
