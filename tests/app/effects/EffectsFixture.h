/*
 * Sets up a small game with Lua helpers and a camera, and lets tests write asset bundles and step
 * frames of a known length. A test adds effects, warms them up so that later plays find them
 * loaded, and then alternates between Lua chunks and frames. Loading steps take no game time, so
 * counted frames stay exact. On destruction the log is searched for script errors and exceptions.
 */
#pragma once

#include "assets/ResourceManager.h"
#include "engine/Random.h"
#include "engine/rendering/Camera.h"
#include "tests/support/QuietGameTest.h"

#include <fmt/format.h>

#include <thread>

// A running game whose frames last a tenth of a second, with a camera that looks from (10, 0, 5) along -X.
class EffectsFixture : public QuietGameTest {
protected:
    EffectsFixture() {
        // A fixed seed gives each test the same random numbers.
        OmbraEngine::Random::InitState(22);
        // The copy below doesn't create missing parents, so the assets folder must exist first.
        std::filesystem::create_directories(folder / "assets");
        std::filesystem::copy("sample/assets/maps", folder / "assets/maps",
                              std::filesystem::copy_options::recursive);
        // play passes on nil if the request gives no player. notes empties the list it returns, so
        // a call tells only what came since the last one. round keeps two decimals: 3.704 becomes
        // floor(370.9) / 100 = 3.7. text uses ipairs, so a nil ends its output early.
        begin(R"(
            nan = 0 / 0
            function pool() return FxCacheMan.Instance end
            function path(name) return 'fx/' .. name .. '.ombext' end
            function request(name, priority) return pool():RequestFx(path(name), priority or 0) end
            function play(name, duration, priority)
                local player = request(name, priority)
                if player then player:Play(duration or -1) end
                return player
            end
            function node(name, position)
                local made = SceneNode.SceneNode(name)
                made.position = position or v3()
                return made
            end
            function part(player, name) return player.mFx.transform:Find(name).sceneNode end
            function isGone(player) return not pcall(function() return player:IsPlaying() end) end

            local heard = {}
            function note(word) return function() heard[#heard + 1] = word end end
            function notes()
                local words = table.concat(heard, ' ')
                heard = {}
                return words
            end

            function round(number) return math.floor(number * 100 + 0.5) / 100 + 0 end
            function text(...) -- numbers and vectors, rounded
                local words = {}
                for i, v in ipairs{...} do
                    words[i] = type(v) == 'number' and round(v)
                        or round(v.x) .. ',' .. round(v.y) .. (v.z and ',' .. round(v.z) or '')
                end
                return table.concat(words, ' ')
            end
            function meshOf(holder) return holder:GetComponent('MeshFilter').sharedMesh end)");
        camera = OmbraEngine::SceneNode::Create("eye")->AddComponent<OmbraEngine::Camera>();
        camera->sceneNode()->setTag("MainCamera");
        camera->transform()->setPosition({10, 0, 5});
        camera->transform()->setForward({-1, 0, 0});
        // Messages from the setup are dropped, so that logged finds only later ones.
        log.clear();
    }
    // This runs after the test's body, so an error in a callback or a frame fails a test whose own
    // checks have passed.
    ~EffectsFixture() override {
        EXPECT_FALSE(logged("LuaError") || logged("Exception")) << testing::PrintToString(log);
    }

    // A bundle with these assets, which scripts know as path(name).
    void addBundle(const std::string& name, std::string_view assets) {
        write("assets/fx/" + name + ".ombext", fmt::format("<bundle name='{}'>{}</bundle>", name, assets));
    }
    // One with a template of these components and children, and further assets.
    void addEffect(const std::string& name, std::string_view parts, std::string_view assets = {}) {
        addBundle(name, fmt::format("<asset class='SceneNode' name='{}'>{}</asset>{}", name, parts, assets));
    }
    // Loads it, and leaves an idle instance and an idle player.
    void warmUp(const std::string& name) {
        // A failed ASSERT only leaves warmUp; the constructor or test that called it goes on.
        ASSERT_EQ(run("warming = play('" + name + "', -1, -1)"), "");
        finishLoads();
        ASSERT_EQ(run("warming:Stop()"), "");
    }

    // In frames that take no game time.
    void finishLoads() {
        // The limit is in real time, since game time stands still here. When it is reached the
        // loop just ends, and the caller's own checks have to notice.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (AssetUtility::ResourceManager::Instance().LoadingResourceCount() > 0 &&
               std::chrono::steady_clock::now() < end) {
            engine.Step(0);
            std::this_thread::yield();
        }
        // These steps run even if nothing was loading.
        for (int i = 0; i < 3; ++i) engine.Step(0);
    }
    // A count of 0 runs no frame, which shows what a call has changed at once.
    void frames(int count) {
        while (count-- > 0) frame();
    }
    static std::string heldResources() {
        return AssetUtility::ResourceManager::Instance().GetAllManualResources(true);
    }
    static bool holdsNothing() { return heldResources().starts_with("count: 0"); }

    Weak<OmbraEngine::Camera> camera;
};
