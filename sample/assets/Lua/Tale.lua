-- A short drama. Its bundle says what happens when; this script makes the actor and speaks the text.

local Tale = {}
local actors, bundleId = {}, nil
local texts = {'what a fine light'}

-- What each kind of event does at its start. One without an end of its own is finished here.
local starts = {}

function starts.CGLuaEventCreatePlayer(data, event)
    actors[data.id] = SceneNode.SceneNode(data.id)
    Tween.expand_Scale(actors[data.id], data.scale, data.scale, data.scale, 0.5)
    event:Finish()
end

function starts.CGLuaEventMove(data, event) event.mDriver = actors[data.id].transform end

function starts.CGLuaEventDisplayBubble(data)
    local actor = actors[data.targetID]
    print(('the %s, %.0f above the grass, says "%s"'):format(data.targetID, actor.position.y, texts[data.textID]))
end

function DramaEvent_Start(data, kind, identity, event) starts[kind](data, event) end

function DramaEvent_Release(data, kind)
    if kind == 'CGLuaEventCreatePlayer' then actors[data.id]:Destroy() end
end

function Drama_Finish(identity, drama)
    drama:ReleaseResource()
    drama.sceneNode:Destroy()
end

local function play(_, template) -- in the frame in which it is cloned
    local drama = template:Instantiate():GetComponent('CGLuaDrama')
    drama:PlayWithCallback(function() print('the curtain rises') end, function() Tale.over = true end)
end

function Tale.start() bundleId = GameUtil.AsyncLoadManually('Models/tale.ombext', play) end
function Tale.release() GameUtil.AsyncReleaseManually(bundleId) end

return Tale
