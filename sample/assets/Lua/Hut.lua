-- A piece of a map: it is batched, winter comes over it, and its roof vanishes while the camera is inside.

local Vector3 = require('Types.Vector').Vector3

local Hut = {}
local hut, hutId, roof

local function snowedIn()
    roof = hut:FindChildRecursively('east'):GetComponent('MeshRenderer')
end

local function build(_, template)
    hut = template:Instantiate()
    hut.position = Vector3(50, 0, 50)
    GameUtil.StaticBatching(hut, function() GameUtil.SwitchMapPreset(hut, 'winter', snowedIn) end)
end

function Hut.start() hutId = GameUtil.AsyncLoadManually('Models/hut.ombext', build) end

-- The camera is busy with the lantern, so the hut comes to it.
function Hut.earlyTick()
    if not roof or Hut.over then return end
    if roof.enabled then
        hut.position = Camera.main.transform.position
    else
        print(('from inside, the roof of the hut and its %d of snow are hidden'):format(roof.sharedMaterial:GetFloat('_Snow')))
        hut:SetActive(false)
        Hut.over = true
    end
end

function Hut.release() GameUtil.AsyncReleaseManually(hutId) end

return Hut
