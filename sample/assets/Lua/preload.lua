-- The host requires this module first, and calls the function that it returns once a frame until that says true.
-- So a game can load its modules over several frames, and the picture never stands still.

-- One evening on the meadow. Each topic is a script that returns a table with what it needs of start, earlyTick, tick,
-- lateTick and release. It sets its `over` when it has shown all, and the evening ends with the last of them.
local names = {
    'Updating',
    'Fireflies',
    'Portrait',
    'Voice',
    'Window',
    'Hum',
    'Onlooker',
    'Spell',
    'Tale',
    'Walker',
    'Hut',
}
local topics = {}

local function tell(what, ...)
    for _, topic in ipairs(topics) do
        if topic[what] then topic[what](...) end
    end
end

local function endWhenAllIsShown()
    for _, topic in ipairs(topics) do
        if not topic.over then return end
    end
    GameUtil.StopGame()
end

-- ---- What the host calls

function StartGame()
    GameUtil.SetLoadTimeLimit(0.02) -- seconds a frame: without any, hardly one load ends in a frame
    GameUtil.AddGlobalTimer(1, false, endWhenAllIsShown)
    tell('start')
end

function EarlyTickGame(dt) tell('earlyTick', dt) end
function TickGame(dt) tell('tick', dt) end
function LateTickGame(dt) tell('lateTick', dt) end

function ReleaseGame()
    for i = #topics, 1, -1 do
        if topics[i].release then topics[i].release() end
    end
    print('good night')
end

function GetGameDataSendFilter() return {} end
function OnApplicationPause(paused) print(paused and 'paused' or 'back again') end
function OnApplicationQuit() print('you leave early') end

-- Names a callback in the messages of the host.
function FormatFunctionInfo(callback)
    local info = debug.getinfo(callback, 'S')
    return info.short_src .. ':' .. info.linedefined
end

return function()
    local name = names[#topics + 1]
    print('loading ' .. name)
    table.insert(topics, require(name))
    return #topics == #names
end
