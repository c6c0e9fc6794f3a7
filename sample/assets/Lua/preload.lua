-- The host requires this module first, and calls the function that it returns once a frame until that says true.
-- So a game can load its modules over several frames, and the picture never stands still.

local modules = {'Fireflies'}

-- Names a callback in the messages of the host.
function FormatFunctionInfo(callback)
    local info = debug.getinfo(callback, 'S')
    return info.short_src .. ':' .. info.linedefined
end

return function()
    local name = table.remove(modules, 1)
    if name then
        print('loading ' .. name)
        require(name)
    end
    return #modules == 0
end
