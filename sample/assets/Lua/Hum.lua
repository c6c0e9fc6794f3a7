-- A match is struck, and the lantern hums until it fades. Nothing is heard, but each sound takes its time.

local Hum = {}
local hum

local function fadeOut()
    print('the lantern hums: ' .. table.concat(FMODResourceManager.GetPlayingEventList(), ', '))
    hum:Stop()
end

function Hum.start()
    FMODResourceManager.InitByInfoFilePath('Sound/info.xml', false) -- false: a bank is loaded by its first event
    FMODSoundControl.SetVolume('vca:/Ambience', 0.8)
    FMODSoundInstanceManager.set_UpdateInterval(1) -- attached sounds follow their nodes in every frame
    FMODSoundInstance.PlayOneshot('event:/Meadow/Match')

    hum = FMODSoundInstance.Create('event:/Meadow/Hum')
    hum:SetParameterValue('brightness', 1)
    hum:Start()
    hum:AttachToSceneNode(require('Fireflies').lantern)
    GameUtil.AddGlobalTimer(2, true, fadeOut)
end

function Hum.tick()
    if Hum.over or hum:IsValid() then return end -- a sound frees itself at its end
    FMODResourceManager.UnloadUnusedBanks()
    Hum.over = true
end

return Hum
