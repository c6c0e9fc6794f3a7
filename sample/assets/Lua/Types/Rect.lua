-- Rectangles. The host makes them through _RectCtor_ and reads the same four fields.

local meta = {__wlua_sp_type = 'Rect'}

function meta.__eq(a, b)
    return a.x == b.x and a.y == b.y and a.width == b.width and a.height == b.height
end

function _RectCtor_(x, y, width, height)
    return setmetatable({x = x or 0, y = y or 0, width = width or 0, height = height or 0}, meta)
end

return _RectCtor_
