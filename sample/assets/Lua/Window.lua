-- A window from a bundle, a finger played by script that taps its button, and a ray that finds what lies below.

local Vector3 = require('Types.Vector').Vector3

local Window = {}
local id, window, label, finger

local function lookForAStone()
    local stone = SceneNode.SceneNode('stone')
    stone.position = Vector3(-20, 0, -20)
    stone:AddComponent('BoxCollider')
    local _, hit = Physics.RayCastByVec(Vector3(-20, 10, -20), Vector3(0, -1, 0), 20, -1) -- how far, which layers
    label.text = ('a %s lies %g below'):format(hit.collider.name, hit.distance)
    print(('the window says "%s", %d pixels wide'):format(label.text, label.preferredWidth))
    Window.over = true
end

-- A list of touches stays until the next one, so each phase takes a list of its own, and a frame.
local function tap(point)
    local touch = SimuTouch.SimuTouch()
    touch.position = point
    for _, phase in ipairs{TouchPhase.Began, TouchPhase.Ended} do
        coroutine.yield()
        touch.phase = phase
        InputEx.SetSimuTouches{touch}
    end
    coroutine.yield()
    InputEx.SetSimuTouches(nil)
    finger = nil
end

local function open(_, template)
    window = template:Instantiate()
    local button = window.transform:Find('button'):GetComponent('Button')
    label = window.transform:Find('label'):GetComponent('Text')
    button:AddOmbraEventListener(button.onClick, lookForAStone)
    finger = coroutine.wrap(function() tap{x = 100, y = 40} end)
end

function Window.start() id = GameUtil.AsyncLoadManually('Models/window.ombext', open) end
function Window.earlyTick() if finger then finger() end end

function Window.release()
    if window then SceneNode.Destroy(window) end
    GameUtil.AsyncReleaseManually(id)
end

return Window
