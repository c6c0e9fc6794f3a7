-- The update before the start leaves its background on the screen, until the scripts have something to show. They can also
-- update the resources themselves, as a prologue does while it is played. In development mode there is nothing to fetch.
local Updating = {}

local function showProgress(isDownloading, status, progress, totalSize)
    if isDownloading then print(string.format('%s: %d%% of %d bytes', status, progress * 100, totalSize)) end
end

-- Gives two functions. The box stays while the first gives a number; then the second names the button: 1 OK, 2 yes, 3 no.
local function showBox(message, kind)
    print(message)
    return function() end, function() return kind == 1 and 1 or 3 end
end

function Updating.start()
    GameUtil.DestroyGameUpdateBackgroundDialog()
    GameUtil.StartResourceUpdate(function() end, showProgress, showBox, function()
        print('the meadow is up to date')
        Updating.over = true
    end)
end

return Updating
