-- A greeting that rises over a wanderer's head, his portrait for a window, and a picture of the evening.

local Vector3 = require('Types.Vector').Vector3

local Portrait = {}
local wanderer, camera, frame

local function greet()
    KZPateTextComponent.set_gameCamera(camera:AddComponent('Camera'))
    KZPateTextComponent.set_hudRoot(GUIRoot.GetZARNRootObj().transform)
    local item = HUDTextItem.HUDTextItem()
    item.text, item.liftTime, item.moveSpeed = 'good evening', 1, Vector3(0, 40, 0)
    wanderer:AddComponent('KZPateTextComponent'):SetHudTextString2(item)
end

local function takePicture()
    GameUtil.ScreenShot(0, 0, Screen.get_width(), Screen.get_height(), 256, function(picture) -- at most 256 a side
        print(('a picture of the evening, %d by %d'):format(picture.width, picture.height))
        Portrait.over = true
    end)
end

function Portrait.start()
    wanderer, camera, frame = SceneNode.SceneNode('wanderer'), SceneNode.SceneNode('camera'), SceneNode.SceneNode('frame')
    camera.position = Vector3(0, 2, -12)
    greet()

    frame.transform:SetParent(GUIRoot.GetZARNRootObj().transform, false)
    local view = frame:AddComponent('ModelView')
    view.modelObj = wanderer -- it shows a clone
    view:CaptureHeadIcon(Vector3(0, -1.6, 1), Vector3(0, 180, 0), 20, 2, true, false, function(icon)
        print(('a portrait of %d pixels'):format(icon.width))
        takePicture()
    end)
end

function Portrait.release()
    for _, node in ipairs{wanderer, camera, frame} do SceneNode.Destroy(node) end
end

return Portrait
