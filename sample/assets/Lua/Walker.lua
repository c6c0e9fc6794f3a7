-- A character: a node that is tied to a Lua table. The host walks it over the meadow, and calls the table's methods.

local Vector3 = require('Types.Vector').Vector3

local Walker = {}
local node, object
local shore = 1 -- the id of a region

-- ---- What the host calls. A method that it misses is an error in the log.

function Walker:OnChangeRegion(id) if id == shore then print('the walker has come to the shore') end end
function Walker:OnMoveStyleChange(old, new) end
function Walker:SetDistToHost(distance) self.distance = distance end -- from the player's own character, twice a second

local function arrive(state)
    if state ~= BehaviorFinishState.Success then return end -- it was cancelled, or the game ends
    print(('the walker stands at (%g, %g)'):format(node.position.x, node.position.z))
    Walker.over = true
end

function Walker.start()
    node = SceneNode.SceneNode('walker')
    object = GameUtil.AddKZObjectComponent(Walker, node, false)
    object:AddRegion(shore, -8, 6, 8, 8) -- from x and z, to x and z

    -- North, as far as the map lets one walk. A behaviour is added first, and then given its data.
    local _, x, z = GameUtil.CheckLinePointAvailable(node.position, Vector3(0, 0, 30))
    object:AddBehavior(BehaviorType.Move, arrive):SetData(Vector3(x, 0, z), 4)
end

function Walker.release() SceneNode.Destroy(node) end

return Walker
