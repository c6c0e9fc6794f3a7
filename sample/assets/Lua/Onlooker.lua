-- A camera that stays behind the lantern, and a finger played by script that turns it.

local Onlooker = {}
local camera, finger

-- A list of touches stays until the next one, so each phase takes a list of its own, and a frame.
local function touchAt(x, phase)
    local touch = SimuTouch.SimuTouch()
    touch.position, touch.phase = {x = x, y = 360}, phase
    InputEx.SetSimuTouches{touch}
    coroutine.yield()
end

local function drag()
    while not require('Window').over do coroutine.yield() end -- its finger comes first
    coroutine.yield()
    touchAt(500, TouchPhase.Began)
    for x = 510, 650, 10 do touchAt(x, TouchPhase.Moved) end
    touchAt(650, TouchPhase.Ended)
    InputEx.SetSimuTouches(nil)
    finger = nil
end

-- The host calls this when the last finger has left the camera alone.
function OnMainCameraEndOp(_, yawed)
    if not yawed then return end
    local _, yaw = camera:GetCameraParam()
    print(('a finger has turned the camera to %.0f degrees, %.0f behind the lantern'):format(yaw, camera.targetDistance))
    Onlooker.over = true
end

function Onlooker.start()
    local eye = SceneNode.SceneNode('eye')
    eye.tag = 'MainCamera' -- taps are cast from the camera with this tag
    camera = MainCamera.Instance
    camera.host, camera.ControledCamObject, camera.CurCam = require('Fireflies').lantern, eye, eye:AddComponent('Camera')
    camera:SetCameraParam(8, 90, -20) -- distance, yaw, pitch
    finger = coroutine.wrap(drag)
end

function Onlooker.earlyTick() if finger then finger() end end

return Onlooker
