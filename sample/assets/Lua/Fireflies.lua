-- Three hundred fireflies wander about a meadow and are drawn to a lantern that somebody carries around.
-- It shows scene nodes, a bundle, a map, timers and the log.

local Vector3 = require('Types.Vector').Vector3

local Fireflies = {}
local count = 300
local flies = {}
local scene, lantern, lampId
local time = 0

local function newFly(i, meadow)
    local node = SceneNode.SceneNode('firefly ' .. i)
    node:SetParent(meadow, false)
    return {
        node = node,
        x = math.random(-50, 50), y = math.random(1, 5), z = math.random(-50, 50),
        phase = math.random() * 6.28,
        speed = 1 + math.random() * 3,
    }
end

local function moveLantern()
    lantern.position = Vector3(30 * math.cos(time * 0.3), 2, 30 * math.sin(time * 0.3))
end

-- This runs for every fly in every frame, so it uses the fast form: three numbers, and no vector to collect.
local function moveFly(fly, light, dt)
    local dx, dz = light.x - fly.x, light.z - fly.z
    local distance = math.sqrt(dx * dx + dz * dz)
    local pull = distance > 3 and fly.speed * dt / distance or 0
    fly.x = fly.x + dx * pull + math.sin(time * 2 + fly.phase) * dt
    fly.z = fly.z + dz * pull + math.cos(time * 3 + fly.phase) * dt
    fly.node:expand_set_localPosition(fly.x, fly.y + math.sin(time + fly.phase), fly.z)
    return distance
end

local near = 0

local function report()
    print(('%3.0f s  the lantern is at %s, %d of %d fireflies are around it')
        :format(time, tostring(lantern.position), near, count))
end

local function greet(whom)
    print('good evening, ' .. whom)
    Fireflies.over = true
end

local function lightLantern(_, template)
    local lamp = template:Instantiate()
    lamp:SetParent(lantern, false)
    print('the lantern has its ' .. lamp:get_transform():GetChild(0):get_name())
    GameUtil.AddGlobalTimer(3, true, greet, 'traveller')
end

-- The scene's name leads to its map: maps/meadow/.
local function enterMeadow()
    scene = SceneManager.CreateScene('meadow')
    SceneManager.SetActiveScene(scene)
    local free, x, z = GameUtil.CheckLinePointAvailable(Vector3(0, 0, 0), Vector3(0, 0, 30))
    print(free and 'the way north is free' or ('the way north ends at the pond, at (%g, %g)'):format(x, z))
end

function Fireflies.start()
    enterMeadow()
    local meadow = SceneNode.SceneNode('meadow')
    lantern = SceneNode.SceneNode('lantern')
    Fireflies.lantern = lantern
    for i = 1, count do flies[i] = newFly(i, meadow) end
    lampId = GameUtil.AsyncLoadManually('Models/lamp.ombext', lightLantern)
    GameUtil.AddGlobalTimer(1, false, report)
    print('the meadow is ready')
end

function Fireflies.tick(dt)
    time = time + dt
    moveLantern()
    local light = lantern.position
    near = 0
    for i = 1, count do
        if moveFly(flies[i], light, dt) < 10 then near = near + 1 end
    end
end

function Fireflies.release()
    GameUtil.AsyncReleaseManually(lampId)
    SceneManager.UnloadScene(scene)
    flies, scene, lantern = {}, nil, nil
end

return Fireflies
