/*
 * Gives tests a small world and a way to write them as stories. The constructor registers a model
 * and runs a Lua script that builds the ground and defines helpers. A test's chunk then runs as a
 * coroutine: wait yields a frame length, tell steps the engine by it and resumes, and what see and
 * the callbacks noted comes back as one line. The game isn't rebuilt between the stories of a
 * test, so globals and objects carry over from one to the next.
 */
#pragma once

#include "tests/app/effects/EffectsFixture.h"
#include "world/KZUtility.h"

// A game with ground: a floor up to x = 50 and a pond 3 deep beyond it, a wall whose face is at x = -9, a
// slope of 30 degrees that rises along z from (20, 0, 0), and far away a ship, turned, with its deck at a
// local 0.5.
class ObjectsGame : public EffectsFixture {
protected:
    ObjectsGame() {
        // Tests rely on these numbers: speeds of 2, 4 and 8 decide the gait, and the name node at
        // 2.5 the height of a text. There are two nodes called name, one under Bip01, so a search
        // must start at the right root.
        addEffect("hero", R"(
            <component class="Animator" controller="moves"/>
            <component class="KZModelConfig"><MoveSpeedConfig walkSpeed="2" runSpeed="4" sprintSpeed="8"/></component>
            <component class="AnimatorMovementEnhance">
              <m_turnBodyNodes><item transform="spine" maxAngle="30"/></m_turnBodyNodes>
            </component>
            <child name="Bip01">
              <child name="name"/><child name="spine"><component class="Transform" as="spine"/></child>
            </child>
            <child name="name"><component class="Transform" localPosition="0 2.5 0"/></child>)",
                  R"(<asset class="AnimatorController" as="moves">
              <parameters><item name="speed"/><item name="isMoving" kind="4"/><item name="isJumping" kind="4"/></parameters>
              <layers><item name="base"/><item name="upper"/><item name="lower" weight="0"/><item name="hurt"/></layers>
            </asset>)");
        prepare();
    }
    ~ObjectsGame() override {
        // The script sets these masks, which are static and would otherwise reach the next test.
        KZUtility::SupportPlaneRaycastMask = KZUtility::SupportPlaneNonWaterRaycastMask = 0;
    }

    void prepare() { // also after a restart
        // A result other than an empty string would be an error in the script itself.
        EXPECT_EQ(run(script), "");
        // The script asks for the hero asynchronously; dress needs the template, so loading has to
        // end here.
        finishLoads();
        log.clear();
    }

    // Plays a chunk that may wait(frames, seconds of each), and gives all that was seen and heard meanwhile.
    std::string tell(std::string_view chunk) {
        // The line break before end keeps a comment at the end of a chunk from swallowing it.
        // There is one global story, so tell can't be nested.
        std::string step =
            run("story = coroutine.wrap(function() " + std::string(chunk) + "\n end) return story()");
        // A result that starts with a digit is a frame length: wait(2) gives 0.1 twice and so two
        // engine steps. An empty result means the chunk is done. An error text ends the loop too.
        for (; !step.empty() && std::isdigit(step[0]); step = run("return story()"))
            engine.Step(std::stof(step));
        // An error text is put in front of what was heard, so the comparison fails and shows it.
        return step + run("return heard()");
    }
    struct Story {
        const char* chunk;
        const char* expected;
    };
    void stories(std::initializer_list<Story> all) {
        // A story that fails doesn't stop the later ones, though they may build on what it left.
        for (const auto& [chunk, expected] : all) EXPECT_EQ(tell(chunk), expected) << chunk;
    }
    void expectLogged(std::initializer_list<std::string_view> fragments) { // and forgets the log
        for (const std::string_view fragment : fragments)
            EXPECT_TRUE(logged(fragment)) << fragment << " in " << testing::PrintToString(log);
        // Clearing lets a test go on with a quiet check after the expected messages.
        log.clear();
    }
    void expectQuietLog() { EXPECT_EQ(log, std::vector<std::string>()); }

    // The slope's box is turned about a point on its top face, so the ground over it is at z *
    // tan(30), 1.15 at z 2. The second mask is -1 less the water's bit, which leaves the other
    // layers set. A behaviour added without a callback reports its own kind, so an end that wasn't
    // expected can't pass unseen.
    static constexpr std::string_view script = R"lua(
        local lines = {}
        function see(...)
            local words = {}
            for i = 1, select('#', ...) do
                local v = select(i, ...)
                words[i] = (type(v) == 'number' or type(v) == 'table') and text(v) or tostring(v)
            end
            lines[#lines + 1] = table.concat(words, ' ')
        end
        function hear(word) return function(...) see(word, ...) end end
        function heard()
            local all = table.concat(lines, '; ')
            lines = {}
            return all
        end
        function wait(frames, seconds) for _ = 1, frames do coroutine.yield(seconds or 0.1) end end
        function destroy(what) SceneNode.DestroyImmediate(what, false) end
        function FormatFunctionInfo() return 'a function' end

        local function box(layer, place, center, size)
            local made = node('ground', place)
            local collider = made:AddComponent('BoxCollider')
            made.layer, collider.center, collider.size = LayerDef[layer], center, size
            return made
        end
        box('Terrain', v3(), v3(0, -5, 0), v3(100, 10, 100))
        box('Water', v3(60, 0, 0), v3(0, -0.05, 0), v3(20, 0.1, 20))
        box('Terrain', v3(60, -3, 0), v3(0, -1, 0), v3(20, 2, 20))
        box('Building', v3(-10, 2, 0), v3(), v3(2, 4, 8))
        box('Terrain', v3(20, 0, 0), v3(0, -0.5, 0), v3(4, 1, 20)).transform.localEulerAngles = v3(-30, 0, 0)
        ship = box('Building', v3(200, 10, 0), v3(), v3(20, 1, 20))
        ship.transform.localEulerAngles = v3(0, 90, 0)
        KZUtility.SupportPlaneRaycastMask, KZUtility.SupportPlaneNonWaterRaycastMask = -1, -1 - 2 ^ LayerDef.Water

        -- It makes the globals o, its node, and its table.
        function object(x, y, z, isHost, parent)
            body = node('body')
            if parent then body:SetParent(parent, false) end
            body.localPosition = v3(x, y, z)
            me = {
                SetDistToHost = function(self, distance) self.distance = distance end,
                GetModelRadius = function() return 0.75 end,
                OnMoveStyleChange = function(_, ...) see('style', ...) end,
                OnJumpingChange = function(_, ...) see('jumping', ...) end,
                OnChangeRegion = function(_, ...) see('region', ...) end,
            }
            o = GameUtil.AddKZObjectComponent(me, body, isHost)
            return o
        end
        function add(kind, callback) return o:AddBehavior(BehaviorType[kind], callback or hear(kind)) end
        function ahead() return o:GetLocalForwardThreadSafe() end

        GameUtil.AsyncLoadManually(path('hero'), function(_, loaded) template = loaded end)
        function dress() -- gives o a model
            model = template:Instantiate()
            model:SetParent(body, false)
            o:SetAnimationObj(model)
            animator, config = model:GetComponent('Animator'), model:GetComponent('KZModelConfig')
            enhance = model:GetComponent('AnimatorMovementEnhance')
        end
        function gait() return animator:GetFloat('speed'), animator:GetBool('isMoving') end)lua";
};
