/*
 * Drives the ImGui agent through Lua and simulated input, and checks what it draws, what input it
 * takes and how it recovers from errors. The fixture builds an agent whose rendering event calls
 * the Lua function ImGui_OnGUI; tests replace that function, play some frames and then look at the
 * meshes below the agent, at Lua globals or at the log. Input needs a widget to be there already,
 * so frames are played before a click.
 */
#include "engine/rendering/MeshFilter.h"
#include "tests/app/hud/ScreenGame.h"
#include "tests/support/Keyboard.h"
#include "tests/support/Touch.h"
#include "ui/debug/ImGuiAgent.h"

#include <random>

using namespace OmbraEngine;

namespace {

// A pixel of the GUI is one of the screen. The first widget of `window` lies around (115, 135).
class DebugGuiTest : public ScreenGame {
protected:
    // By default window() covers x from 100 to 400 and y from 100 to 300, counted from the top
    // left; the positions in the tests rely on this.
    DebugGuiTest() {
        EXPECT_EQ(run(R"lua(
            canvas = canvasOf(ui)
            function newAgent()
                local made = add('ImGuiAgent', canvas)
                made.worldCamera, made.standardSize = ui, v2(1280, 720)
                return made
            end
            agent = newAgent()
            with(agent, 'LImGuiAgent')
            function ImGui_UpdateInfo(size) viewport = size end
            function window(content, name, x)
                ImGui.SetNextWindowPos(x or 100, 100) ImGui.SetNextWindowSize(300, 200)
                ImGui.Begin(name or 'window')
                if content then content() end
                ImGui.End()
            end
            function show(content) ImGui_OnGUI = function() window(content) end end)lua"),
                  "");
    }

    // Input counts y from the bottom, the GUI from the top. Pointing, pressing and releasing get a
    // frame each, so that the widget sees them one after the other.
    void click(float x, float y) {
        engine.input.setMousePosition({x, 720 - y});
        frame();
        engine.input.pressMouseButton(0);
        frame();
        engine.input.releaseMouseButton(0);
        frame();
    }
    std::vector<Mesh*> meshes(const char* agent = "agent") {
        std::vector<Mesh*> shown;
        for (MeshFilter* filter :
             global<ImGuiAgent>(agent)->sceneNode()->GetComponentsInChildren<MeshFilter>())
            shown.push_back(filter->sharedMesh.get());
        return shown;
    }
};

TEST_F(DebugGuiTest, AWindowStopsATapUntilItIsGone) {
    // The button is larger than the screen, so a tap that no window stops counts wherever it
    // lands.
    run(R"(local button = with(add('Image', root), 'Button')
           with(root, 'GraphicRaycaster') button.transform.sizeDelta = v2(2000, 2000)
           taps = 0 button:AddOmbraEventListener(button.onClick, function() taps = taps + 1 end))");
    // The default point lies 10 pixels inside the window's right and lower edges. The counter is
    // cleared along with the change, so the result tells of this tap alone.
    const auto tapsThrough = [&](const char* change, Vector2 point = {390, 720 - 290}) {
        EXPECT_EQ(runAndPlay(change + std::string(" taps = 0"), 3), "");
        tap(point);
        return run("return taps") == "1";
    };
    EXPECT_FALSE(tapsThrough("show()"));
    // The next two points lie 10 pixels outside, past the right edge at 400 and past the lower one
    // at 300.
    EXPECT_TRUE(tapsThrough("", {410, 720 - 290}));
    EXPECT_TRUE(tapsThrough("", {390, 720 - 310}));
    EXPECT_TRUE(tapsThrough("ImGui_OnGUI = nil"));
    EXPECT_FALSE(tapsThrough("show()"));
    // The copy is made while a window is up, and its listener is switched off. Once the original
    // is destroyed, nothing copied along may go on stopping taps.
    EXPECT_TRUE(tapsThrough(
        "local copy = agent.sceneNode:Instantiate() copy.transform:SetParent(canvas.transform, false) "
        "copy:GetComponent('LImGuiAgent').enabled = false destroy(agent)"));
    EXPECT_EQ(log, emptyLog);
    EXPECT_FALSE(std::filesystem::exists("imgui.ini"));
}

TEST_F(DebugGuiTest, MouseKeysAndTypedTextReachTheWidgets) {
    // Widgets must answer even while game time stands still.
    engine.time.timeScale = 0;
    runAndPlay("presses = 0 show(function() if ImGui.Button('press') then presses = presses + 1 end end)", 2);
    click(115, 135);
    // Still inside the window but below the button, so this click must not count as a press.
    click(115, 200);
    check({{"return presses, viewport", "1, Vector2(1280, 720)"}});

    engine.time.timeScale = 1;
    runAndPlay("text = 'old' show(function() _, text = ImGui.InputText('name', text) end)", 5);
    click(200, 135);
    // Selects 'old' as a whole, so that typing replaces it. Backspace then takes away the
    // exclamation mark, and the letters beyond ASCII must come through whole.
    Keyboard::press(KeyCode::A, {KeyCode::RightCtrl});
    Keyboard::type("100% größer!");
    Keyboard::press(KeyCode::Backspace);
    check({{"return text", "100% größer"}});

    runAndPlay("show(function() _, share = ImGui.SliderFloat('share', share or 0, 0, 8) end)", 5);
    // Near the slider's right end, which gives the upper limit 8 itself.
    click(300, 135);
    runAndPlay("show(function() _, isOn = ImGui.Checkbox('on', isOn) end)", 5);
    click(115, 135);
    check({{"return share, isOn", "8, true"}});
    EXPECT_EQ(log, emptyLog);
}

TEST_F(DebugGuiTest, EachMisuseIsAnErrorAndAGoodFrameFollows) {
    check({{"ImGui.Text('a')", "onRender", error}});
    // '\0a' counts as empty because its first character ends a C string. 0 / 0 is not a number,
    // and 1e300 is too large for a float. The ends -3e38 and 3e38 do fit, but they lie 6e38 apart,
    // more than the largest float of about 3.4e38.
    for (const auto& [misuse, complaint] :
         {std::pair{"ImGui.Begin('')", "empty"},
          {"ImGui.Button('\\0a')", "empty"},
          {"ImGui.SetNextWindowPos(0 / 0, 0)", "finite"},
          {"ImGui.SliderFloat('a', 0, 0, 1e300)", "finite"},
          {"ImGui.End()", "no window"},
          {"ImGui.Begin('a') ImGui.TreePop()", "no tree node"},
          {"window(function() ImGui.SliderFloat('a', 0, -3e38, 3e38) end)", "ImGui failed"},
          {"ImGui.Begin('a') ImGui.Begin('b')", "2 windows and tree nodes were left open"}}) {
        SCOPED_TRACE(misuse);
        runAndPlay(std::string("function ImGui_OnGUI() ") + misuse + " end");
        EXPECT_TRUE(logged(complaint)) << testing::PrintToString(log);
        log.clear();
        // Text is shown as it stands; read as a format, '%s%n' would ask for arguments that are
        // not there. The single mesh shows that no window of the failed frame is left.
        runAndPlay("show(function() ImGui.Text('%s%n') end)", 2);
        EXPECT_EQ(meshes().size(), 1u);
        EXPECT_EQ(log, emptyLog);
    }

    runAndPlay("show(function() if ImGui.TreeNode('tree') then ImGui.End() end end)");
    // The tree's body runs once the node is opened. End() then finds the tree node, not the
    // window, as the innermost open thing.
    click(115, 133);
    EXPECT_TRUE(logged("no window"));

    log.clear();
    // Two widgets with one label share an identity. Once false, ok stays false, so a failure in
    // any of the frames is still seen at the end.
    runAndPlay("show(function() ImGui.SliderFloat('same', 0, 0, 1) ok = pcall(ImGui.Button, 'same') and ok "
               "~= false end)",
               5);
    click(115, 135);
    // The script catches the error itself, and it is logged one time all the same.
    EXPECT_EQ(linesWith("ImGui failed"), 1) << testing::PrintToString(log);
    check({{"return ok", "false"}});
    frames(2);
    EXPECT_EQ(meshes().size(), 1u);
}

TEST_F(DebugGuiTest, NoSequenceOfCallsAndInputEndsTheProcess) {
    // Seeding with the round repeats the same 20 calls in each frame of a round, so widgets live
    // long enough to be clicked and typed into. The pcall lets the sequence go on after an error.
    // 'Debug##Default' is the name of ImGui's own fallback window.
    run(R"(local names, numbers = {'a', 'b', '##', '###a', 'Debug##Default'}, {0, 1, -1, 100, 200, 1e9, -3e38, 3e38}
           local function any(list) return list[math.random(#list)] end
           local calls = {'Begin', 'Begin', 'End', 'TreeNode', 'TreePop', 'SameLine', 'Separator', 'Text', 'Button',
                          'Checkbox', 'SliderFloat', 'InputText', 'SetNextWindowPos', 'SetNextWindowSize'}
           function ImGui_OnGUI()
               math.randomseed(round)
               for _ = 1, 20 do
                   local call = any(calls)
                   pcall(ImGui[call], call:find('Next') and any(numbers) or any(names), any(numbers), any(numbers), any(numbers))
               end
           end)");
    // A fixed seed makes a failure repeatable.
    std::mt19937 random(1);
    // 600 steps make 50 rounds of 12. The mouse stays within x 60 to 139 and 60 to 159 from the
    // top, near the upper left.
    for (int step = 0; step < 600; ++step) {
        run("round = " + std::to_string(step / 12));
        engine.input.setMousePosition({float(60 + random() % 80), float(660 - random() % 100)});
        random() % 2 ? engine.input.pressMouseButton(0) : engine.input.releaseMouseButton(0);
        engine.input.type("1");
        Keyboard::press(std::array{KeyCode::Tab, KeyCode::Return, KeyCode::Z}[random() % 3],
                        {KeyCode::LeftCtrl});
    }
    run("show()");
    frames(3);
    EXPECT_EQ(meshes().size(), 1u);
}

TEST_F(DebugGuiTest, MeshesAreUsedAgainAndHoldAnyNumberOfLetters) {
    const char* two = "function ImGui_OnGUI() window() window(nil, 'second', 500) end";
    runAndPlay(two, 2);
    const std::vector<Mesh*> first = meshes();
    ASSERT_EQ(first.size(), 2u);
    // With one window less the second mesh is no longer listed, but it must come back as the same
    // object when the window does.
    runAndPlay("show()");
    EXPECT_EQ(meshes(), std::vector{first[0]});
    runAndPlay(two, 2);
    EXPECT_EQ(meshes(), first);

    // Two texts of 40 kept lines with 399 letters and 4 vertices each give 127680 vertices, more
    // than the 65536 that 16-bit indices can tell apart.
    runAndPlay(R"(agent.standardSize = v2(6400, 3600)
                  function ImGui_OnGUI()
                      ImGui.SetNextWindowSize(3000, 3000) ImGui.Begin('window')
                      for _ = 1, 2 do ImGui.Text((('x'):rep(399) .. '\n'):rep(50)) end
                      ImGui.End()
                  end)",
               2);
    const Mesh& mesh = *meshes().at(0);
    EXPECT_NEAR(mesh.vertexCount(), 2 * 40 * 399 * 4, 500); // each text is cut after 40 lines
    const std::vector<int> indices = mesh.triangles();
    // If indices wrapped around at 16 bits, the last vertex would never be reached.
    EXPECT_EQ(std::ranges::max(indices), mesh.vertexCount() - 1);
    // The second coordinates carry the clip rectangle, its least corner in x and y and its
    // greatest in z and w.
    const Vector4 clip = mesh.secondCoordinates.back();
    EXPECT_TRUE(Rect::fromMinMax({clip.x, clip.y}, {clip.z, clip.w}).contains(mesh.vertices().back().xy()));
    EXPECT_EQ(mesh.colors.back(), Color::white());
    EXPECT_EQ(log, emptyLog);
}

TEST_F(DebugGuiTest, AgentsComeAndGoWithinAnEvent) {
    // The second agent is made, with a listener of its own, while the first is drawing. The text
    // after that must still go to the first agent's window.
    runAndPlay(R"(show(function()
                      if not second then
                          second = newAgent()
                          add('Button'):AddOmbraEventListener(second.onRender, function() window() window(nil, 'more', 500) end)
                      end
                      ImGui.Text('still the first')
                  end))",
               3);
    EXPECT_EQ(meshes().size(), 1u);
    EXPECT_EQ(meshes("second").size(), 2u);
    // The agent destroys its own node in its event, and the rest of the listener must still be
    // able to draw.
    runAndPlay("show(function() destroy(agent.sceneNode) ImGui.Text('to the end') end)", 2);
    EXPECT_EQ(meshes("second").size(), 2u);
    EXPECT_EQ(log, emptyLog);
}

TEST_F(DebugGuiTest, ItRestsWithoutAViewportAndOutlastsAFailingListener) {
    run("drawn = 0 show(function() drawn = drawn + 1 end)");
    // A size of zero, an infinite one and a missing camera each keep the event from being raised.
    // An empty error and the count are joined, so \"0\" checks both.
    for (const char* change : {"agent.standardSize = v2(0, 0)", "agent.standardSize = v2(1 / 0, 1)",
                               "agent.standardSize, agent.worldCamera = v2(1136, 640), nil"})
        EXPECT_EQ(runAndPlay(change) + run("return drawn"), "0") << change;
    EXPECT_EQ(log, emptyLog);

    global<ImGuiAgent>("agent")->onRender->AddListener(nullptr,
                                                       [](ImGuiAgent*) { throw IOException("no luck"); });
    // The standard height of 640 is kept, and the aspect ratio 2 makes the width 1280. In both
    // frames the failing listener and the missing ImGui_UpdateInfo leave a line each, and the
    // window is drawn regardless.
    runAndPlay("agent.worldCamera, ui.aspectRatio, ImGui_UpdateInfo = ui, 2, nil", 2);
    check({{"return drawn, agent.viewportSize", "2, Vector2(1280, 640)"}});
    EXPECT_EQ(linesWith("An error occurred while rendering ImGui: no luck"), 2);
    EXPECT_EQ(linesWith("ImGui_UpdateInfo"), 2);
    EXPECT_EQ(meshes().size(), 1u);
}

} // namespace
