#pragma once

#include "app/HostApplication.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "tests/support/scripts.h"
#include "update/GameUpdateManager.h"

#include <filesystem>
#include <fstream>
#include <map>

#include <unistd.h>

// The smallest game folder that starts, and an engine to play it, frame by frame.
class GameFolder {
public:
    explicit GameFolder(const Clock& clock = Clock::system()) : engine(clock) {
        std::filesystem::remove_all(folder);
        write("shipped/entrypoint/standard.xml",
              "<entry DevMode='True' SkipMovie='True' RelativeAssetsPath='./assets'/>");
        write("shipped/config/update_entry.xml", "<update><dir_server/></update>");
        engine.application.dataPath = folder.string();
        engine.application.persistentDataPath = (folder / "assets").string();
        engine.application.kill = [this] { killed = true; };
        engine.application.streamingAssetsPath = (folder / "shipped").string();
    }
    ~GameFolder() {
        end();
        std::filesystem::remove_all(folder);
    }

    void write(const std::string& file, std::string_view text) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << text;
    }

    // Starts the application with these scripts, and plays until it has started or given up.
    void start(const std::map<std::string, std::string>& scripts) {
        write("assets/Lua/Types/Vector.lua", vectorScript);
        write("assets/Lua/Types/Rect.lua", "");
        for (const auto& [name, text] : scripts) write("assets/Lua/" + name + ".lua", text);
        standInForDirectory();
        launch();
        playUntilStarted();
    }
    void launch() {
        application = OmbraEngine::SceneNode::Create("EntryPoint")->AddComponent<HostApplication>();
    }

    // Outside of development mode no game starts before it has been told that there is nothing new.
    void standInForDirectory() {
        write("shipped/config/local_version.xml",
              "<local value='1'><description name='1.0' content=''/></local>");
        for (const std::string dir : {"assets/dir/", "assets/prologue/dir/"}) {
            write(dir + "version.xml",
                  "<version value='1' compatible_version='1' minimum_resource_version='0'>"
                  "<update method='msg'/><description name='1.0' content=''/></version>");
            write(dir + "version.txt", "");
            write(dir + "serverlist.xml", "");
        }
    }

    // The update's background is taken away, as a game does it, so that the scripts find an empty screen.
    void playUntilStarted() {
        do {
            frame();
            OmbraEngine::EngineObject::DestroyImmediate(GameUpdateManager::Instance().GetBackgroundDialog());
        } while (application->isBusy());
    }
    void end() {
        if (application != nullptr) OmbraEngine::EngineObject::DestroyImmediate(application->sceneNode());
        application = nullptr;
    }
    void frame() { engine.Step(0.1f); }
    void play(int frames) {
        while (frames-- > 0) frame();
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("game_folder_" + std::to_string(::getpid()));
    OmbraEngine::Engine engine;
    Ref<HostApplication> application;
    bool killed = false;
};
