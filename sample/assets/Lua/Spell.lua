-- An effect from the pool: sparks fly from the lantern, and a beam leads from there to a well.

local Vector3 = require('Types.Vector').Vector3

local Spell = {}
local well

-- The instance is there, however long its template took to load.
local function aim(holder)
    local player = holder:GetComponent('FxOne')
    local beams = player.mFx:GetComponent('FxLinkingEffectMan')
    beams:SetLinkingTransforms(holder.transform, well.transform)
    beams:Play()
    player:DelayLifeEnd(1.5)
end

-- Afterwards the player serves somebody else, so no script keeps it.
local function report()
    local mesh = SceneNode.Find('/FxLinkingEffectDrawCallRoot/moonlight'):GetComponent('MeshFilter').sharedMesh
    print(('the spell ends, and its beam of %d vertices fades'):format(mesh.vertexCount))
    Spell.over = true
end

function Spell.start()
    well = SceneNode.SceneNode('well')
    local holder = GameUtil.PlayFxAsChild('Models/spell.ombext', require('Fireflies').lantern, Vector3(0, 0, 0),
        Quaternion.identity, -1, 5, -1, 0) -- no end yet, priority 5, the pool's level, for allies
    local player = holder:GetComponent('FxOne')
    player:AddBeginPlayCallback(aim)
    player:AddBeforeLifeEndCallback(report)
end

return Spell
