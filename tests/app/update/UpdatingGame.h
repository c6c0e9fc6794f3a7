#pragma once

#include "files/AFileWrapper.h"
#include "native/Telemetry.h"
#include "tests/support/GameFolder.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Touch.h"
#include "tests/support/UpdateServer.h"
#include "ui/text/Text.h"
#include "update/KZUpdateUIManager.h"

struct HandTurnedTime {
    ManualClock clock; // time-outs pass only when a test says so
};

// A game folder with nothing but its shipped files, and the servers that it asks.
class UpdatingGame : public ScriptTest, protected HandTurnedTime, protected GameFolder {
protected:
    using Files = UpdateServer::Files;
    static constexpr const char* started = "started";

    UpdatingGame() : GameFolder(clock) {
        configure("SkipPrologue='True'");
        write("shipped/config/update_entry.xml",
              "<update><dir_server>" + server.address() + "</dir_server></update>");
        write("shipped/config/local_version.xml",
              "<local value='1'><description name='1.0' content='first'/></local>");
    }
    ~UpdatingGame() override { end(); }

    void configure(const std::string& attributes) {
        write("shipped/entrypoint/standard.xml",
              "<entry SkipMovie='True' RelativeAssetsPath='./assets' " + attributes + "/>");
    }
    void addPreviewServer(const UpdateServer& preview) {
        write("shipped/config/update_entry.xml",
              fmt::format("<update><dir_server>{}<preview>{}</preview></dir_server></update>",
                          server.address(), preview.address()));
    }

    // The files of a version that say this, in two packages; and a whole game with them.
    static Files saying(const std::string& word) {
        return {{"lua/text.lua", "return '" + word + "'"}, {"data/text.txt", word}};
    }
    static Files gameSaying(const std::string& word) {
        Files files = saying(word);
        files["lua/types/vector.lua"] = vectorScript;
        files["lua/types/rect.lua"] = "";
        files["lua/preload.lua"] = R"(
            local function nothing() end
            GetGameDataSendFilter, StartGame, ReleaseGame = nothing, nothing, nothing
            EarlyTickGame, TickGame, LateTickGame = nothing, nothing, nothing
            return function() return true end)";
        return files;
    }

    // The packages for these files, by their paths in a base.
    static Files packagesOf(const Files& files) {
        std::map<std::string, Files> sorted;
        for (const auto& [path, content] : files)
            sorted[path.substr(0, path.find('/'))][path.substr(path.find('/') + 1)] = content;
        Files packages;
        for (const auto& [name, contents] : sorted)
            packages["package/" + name + ".png"] = UpdateServer::packageOf(contents);
        return packages;
    }
    void shipBase(int version, const Files& files, const std::string& where = "shipped/res_base/") {
        write(where + "res_base_version.xml", fmt::format("<base value='{}'/>", version));
        for (const auto& [path, package] : packagesOf(files)) write(where + path, package);
    }

    void playUntil(const std::function<bool()>& isSo) {
        const auto latest = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        for (frame(); !isSo(); frame()) {
            if (std::chrono::steady_clock::now() > latest)
                throw std::runtime_error("the test has waited in vain");
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    // These play on until the start has ended or waits for a dialog, and say which.
    static std::optional<std::string> question() { return KZUpdateUIManager::Instance().openQuestion(); }
    std::string outcome() {
        playUntil([this] { return question() || !application->isBusy(); });
        OmbraEngine::Log::deliverWaiting(); // what the worker has logged during the last frame
        return question().value_or(application->IsInited() ? started : "failed");
    }
    void beginAnew() { // as a new process does
        end();
        frame();
        log.clear();
        launch();
    }
    std::string startAnew() { return beginAnew(), outcome(); }
    std::string restart() { return application->RestartGame(), outcome(); }
    std::string answer(const char* button) { return press(button), outcome(); }

    void press(const char* button) {
        for (int i = 0; i < 12; ++i) frame(); // boxes that are closing go away
        const SceneNode* node = SceneNode::Find(button);
        if (!node) throw std::runtime_error(std::string("there is no ") + button);
        tap(node);
    }

    // What the scripts see: the words of two packages, and the version.
    std::string seen() {
        return run("return require 'text'") + ' ' + AFileWrapper::af_ReadAllText("data/text.txt") + ' ' +
               run("return GameUtil.GetLocalResourceVersion()");
    }
    static std::string shown(const char* label) {
        return SceneNode::Find(label)->GetComponent<OmbraEngine::UI::Text>()->text();
    }
    bool has(const std::string& path) const { return std::filesystem::exists(folder / path); }

    // One field of the telemetry's reports of a kind.
    static std::string reported(const char* kind, const char* field) {
        std::string values;
        for (const auto& report : OrvelMobile::Telemetry::shared().reports(kind))
            values += (values.empty() ? "" : " ") + report.fields.at(field);
        return values;
    }

    // Android is there, and notes what it is asked for.
    void runOnAndroid() {
        engine.application.platform = OmbraEngine::RuntimePlatform::Android;
        engine.application.callAndroid =
            [this](const OmbraEngine::AndroidCall& call) -> std::optional<std::string> {
            if (call.method != "InitFinish")
                calls +=
                    call.method + '(' +
                    (call.arguments.empty() ? ""
                                            : std::filesystem::path(call.arguments[0]).filename().string()) +
                    ')';
            return {};
        };
    }

    UpdateServer server;
    std::string calls;
};
