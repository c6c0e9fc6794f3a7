/*
 * Sets up the game that the map tests play in and keeps account of its warnings and errors. The
 * constructor writes the assets, starts the game with Lua helpers, begins to listen to the log and
 * then instantiates the village. Tests change things through Lua chunks, let frames pass and
 * compare the text that comes back. Warnings gather until expectLog takes them, and the destructor
 * takes the last ones, so a test must name each warning it causes.
 */
#pragma once

#include "assets/ResourceManager.h"
#include "engine/rendering/Camera.h"
#include "tests/support/QuietGameTest.h"

#include <fmt/format.h>

// A running game on the meadow, with a village from a bundle. Scripts know it as `map`, and its nodes by
// `find`. The camera `eye` looks north from (0, 1, -30).
class MapGame : public QuietGameTest {
protected:
    // The files have to be in place before the village is loaded at the end, as its bundle is held
    // together with those of stone and leaves.
    MapGame() {
        std::filesystem::create_directories(folder / "assets");
        std::filesystem::copy("sample/assets/maps", folder / "assets/maps",
                              std::filesystem::copy_options::recursive);
        std::filesystem::copy("tests/app/map/village.ombext", folder / "assets");
        write("assets/mask.bin", "\x0d");
        addMaterial("stone", "<item name='_Wet' number='1'/>");
        addMaterial("leaves", "<item name='_Wet' number='2'/>");
        // In each, a false answer becomes nil, so nothing is stored and the next answer takes the
        // same index; the list has no gaps for table.concat. The reports are turned into strings
        // because table.concat refuses booleans.
        begin(R"(
            function find(name) return map:FindChildRecursively(name) end
            function rendererOf(name) return find(name):GetComponent('MeshRenderer') end
            function each(names, ask) -- what it says of each of these nodes, unless that is nothing
                local answers = {}
                for name in names:gmatch('%S+') do answers[#answers + 1] = ask(name) or nil end
                return table.concat(answers, ' ')
            end
            function destroy(object) SceneNode.DestroyImmediate(object, false) end

            reports = {}
            function report(succeeded) reports[#reports + 1] = tostring(succeeded) end)");
        // Plain log entries are left out, so expectLog counts warnings and worse.
        m_listening = OmbraEngine::Log::received().add([this](const OmbraEngine::LogEntry& entry) {
            if (entry.type != OmbraEngine::LogType::Log) m_complaints.push_back(entry.text);
        });
        // The first scene is kept as runtimeScene so that a test can go back to it. The template
        // stays beside its instance, which lets tests destroy the map and make another; mapId is
        // what releases the bundle.
        EXPECT_EQ(run(R"(
            runtimeScene = SceneManager.GetActiveScene()
            SceneManager.SetActiveScene(SceneManager.CreateScene('meadow'))
            eye = node('eye')
            eye.tag, eye.position = 'MainCamera', v3(0, 1, -30)
            eye:AddComponent('Camera')
            mapId, template = GameUtil.SyncLoadManually('village.ombext')
            map = template:Instantiate())"),
                  "");
        expectLog({});
    }
    ~MapGame() override {
        // Any warning that the test has not claimed fails it here. The listener goes next, while
        // the list it writes to still exists.
        expectLog({});
        OmbraEngine::Log::received().remove(m_listening);
    }

    // The name serves as file, bundle and asset name: ice gives assets/ice.ombext with an asset
    // called ice. The parts are inserted as they are, so they must be valid XML.
    void addAsset(const std::string& name, std::string_view kind, std::string_view parts = {}) {
        write("assets/" + name + ".ombext",
              fmt::format("<bundle name='{0}'><asset class='{1}' as='it' name='{0}'>{2}</asset></bundle>",
                          name, kind, parts));
    }
    void addMaterial(const std::string& name, std::string_view values) {
        addAsset(name, "Material", fmt::format("<properties>{}</properties>", values));
    }

    // The name must belong to a node that has such a component. The result is a plain reference
    // and keeps neither of them alive.
    template <class T> static T& componentOf(std::string_view name) {
        const Ref<OmbraEngine::SceneNode> node = OmbraEngine::SceneNode::Find(name);
        return *Ref<T>(node->GetComponent<T>());
    }
    std::string afterFrame(std::string_view change, std::string_view question) {
        const std::string failure = run(change);
        frame();
        return failure + run(question);
    }
    // Plays until so many reports have come, and on for any that shouldn't.
    std::string reportsAfter(std::string_view chunk, int count = 1) {
        // The old reports are dropped in the same chunk that starts the work. If the chunk fails,
        // its message is returned at once, as the reports might never come.
        const std::string failure = run("reports = {} " + std::string(chunk));
        if (!failure.empty()) return failure;
        // Running out of time is not checked here; the missing reports show in the returned text.
        playUntil([&] { return run(fmt::format("return #reports >= {}", count)) == "true"; });
        for (int i = 0; i < 4; ++i) frame();
        return run("return table.concat(reports, ' ')");
    }

    // The warnings and errors since the last call: one for each of these fragments, in any order.
    void expectLog(std::vector<std::string> fragments) {
        // Taking the list leaves it empty, so the next call sees only what came after this one.
        const std::vector<std::string> lines = std::exchange(m_complaints, {});
        // The count is compared first and ends the check if it differs, so an unexpected warning
        // fails even when each fragment is found.
        ASSERT_EQ(lines.size(), fragments.size()) << testing::PrintToString(lines);
        for (const std::string& fragment : fragments)
            EXPECT_TRUE(std::ranges::any_of(
                lines, [&](const std::string& line) { return line.find(fragment) != line.npos; }))
                << fragment << " in " << testing::PrintToString(lines);
    }

private:
    std::vector<std::string> m_complaints;
    Signal<const OmbraEngine::LogEntry&>::Id m_listening;
};
