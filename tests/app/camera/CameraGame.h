/*
 * Gives camera tests a running game with a small Lua toolbox, and ways to step it and question it.
 * The constructor starts the game with the script as its preload and calls `follow`, which ties
 * camera, hero and lens together. Tests then change things with chunks, let frames pass, and
 * compare the text that `orbit`, `pose` or `heard` gives.
 */
#pragma once

#include "tests/support/GameTest.h"
#include "world/KZUtility.h"

// A game whose camera `cam` follows a hero at the origin. It stands 8 behind him, and looks along z.
class CameraGame : public GameTest {
protected:
    explicit CameraGame(bool withMouse = false) {
        // The entry file has to be there before the game starts.
        if (withMouse)
            write("shipped/entrypoint/standard.xml", "<entry DevMode='True' SkipMovie='True' "
                                                     "RelativeAssetsPath='./assets' SimulatedPlatform='1'/>");
        start({{"preload", std::string(script)}});
        run("follow()");
        frame();
        // Tests judge the log as a whole, so the lines of the start must not count.
        log.clear();
    }
    ~CameraGame() override {
        // These masks are static and scripts set them, so they would outlive this game and let the
        // next test's clicks hit things.
        KZUtility::ClickRaycastMask = KZUtility::ClickGroundRaycastMask = 0;
        KZUtility::SupportPlaneRaycastMask = KZUtility::SupportPlaneWaterRaycastMask = 0;
    }

    void frames(int count) {
        while (count-- > 0) frame();
    }

    // Runs a chunk, plays so many frames of a tenth of a second, and compares what an expression gives then.
    struct Step {
        const char* chunk;
        int frames;
        const char* question;
        const char* expected;
    };
    void play(std::initializer_list<Step> steps) {
        for (const Step& step : steps) {
            // A chunk must return nothing, as any text counts as a failure. That ends this play
            // but not the test that called it.
            ASSERT_EQ(run(step.chunk), "") << step.chunk;
            frames(step.frames);
            EXPECT_EQ(run(std::string("return ") + step.question), step.expected)
                << step.question << " after " << step.frames << " frames of: " << step.chunk;
        }
    }

    // Makes a clone of the bundle's template a global of the scripts.
    void bring(const std::string& name, std::string_view bundle) {
        // The name becomes both a file name and a Lua global, so it must be a valid identifier.
        // The wait also ends at the first log line, so that a failed load cannot hang the test;
        // the log must therefore be empty on entry.
        write("assets/" + name + ".ombext", bundle);
        run("GameUtil.SetLoadTimeLimit(1) GameUtil.AsyncLoadManually('" + name +
            ".ombext', function(_, template) " + name + " = template:Instantiate() end)");
        while (log.empty() && run("return " + name) == "nil") frame();
        frame();
    }

    void expectQuietLog() { EXPECT_EQ(log, std::vector<std::string>()); }

    // `text` rounds to two places, so 80.604 reads 80.6, and it stops at the first nil argument.
    // `hear` makes a callback that notes its name and arguments; a call without arguments leaves a
    // space after the name. `heard` empties the record, so each question sees only what came since
    // the last one.
    static constexpr std::string_view script = R"lua(
        local function nothing() end
        StartGame, EarlyTickGame, ReleaseGame = nothing, nothing, nothing
        ticks, lateTicks = 0, 0
        function TickGame() ticks = ticks + 1 end
        function LateTickGame() lateTicks = lateTicks + 1 end
        function GetGameDataSendFilter() return {} end

        function text(...) -- numbers to two places
            local parts = {}
            for i, v in ipairs{...} do
                if type(v) == 'table' then v = '(' .. text(v.x, v.y, v.z) .. ')' end
                if type(v) == 'number' then v = math.floor(v * 100 + 0.5) / 100 + 0 end
                parts[i] = v ~= v and 'nan' or tostring(v)
            end
            return table.concat(parts, ' ')
        end
        function orbit() return text(cam:GetCameraParam()) end
        function pose(of) return text(of.position, of.transform.forward) end

        function node(x, y, z)
            local made = SceneNode.SceneNode('node')
            made.position = v3(x, y, z)
            return made
        end
        function box(layer, center, size)
            local made = node(center.x, center.y, center.z)
            made.layer = LayerDef[layer]
            made:AddComponent('BoxCollider').size = size
            return made
        end

        local calls = {}
        function hear(name) return function(...) calls[#calls + 1] = name .. ' ' .. text(...) end end
        function heard()
            local all = table.concat(calls, ', ')
            calls = {}
            return all
        end

        function follow()
            cam, hero, eye = MainCamera.Instance, node(0, 0, 0), node(0, 0, 0)
            lens, eye.tag = eye:AddComponent('Camera'), 'MainCamera'
            cam.host, cam.CurCam, cam.ControledCamObject = hero, lens, eye
            cam:SetCameraParam(8, 90, 0)
            cam:SetTargetHeightOffset(1, 0)
        end
        return function() return true end)lua";
};
