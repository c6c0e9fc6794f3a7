-- A voice message that is encoded and played, and a voice room that can't be reached from the meadow.

local Voice = {}
local node, chat, answered

-- Half a second of a cricket, as 16-bit samples at 16000 Hz.
local function chirp()
    local samples = {}
    for i = 1, 8000 do
        local sample = math.floor(8000 * math.sin(i * 1.7) * math.max(0, math.sin(i / 200))) % 65536
        samples[i] = string.char(sample % 256, math.floor(sample / 256))
    end
    return table.concat(samples)
end

function RaiseAudio() return 1.5, 1, -1 end -- the host asks how loud: a factor, and the limits of a sample

function Voice.start()
    node = SceneNode.SceneNode('voice')
    chat = node:AddComponent('SpeechChat')
    local message = AudioCode.opus_Compress_PCM(chirp(), 0, 16000)
    print(('a cricket leaves a message of %g seconds'):format(chat:PlayAudio(message, 16000, 2)))

    Kelvox.SetOpenId('meadow', 'no key is needed here', 'traveller', false)
    Kelvox.SetJoinRoomHandlerForLua(function(code, room)
        if code == Kelvox.get_KELVOX_NET_ERR() then print('nobody answers at the ' .. room) end
        answered = true
    end)
    Kelvox.JoinTeamRoom('campfire')
end

function Voice.tick()
    Kelvox.Update() -- handlers are called only in here
    Voice.over = answered and not chat:isPlaying()
end

function Voice.release() SceneNode.Destroy(node) end

return Voice
