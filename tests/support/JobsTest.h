#pragma once

#include "host/StopGameCleaner.h"
#include "host/tasks/MainThreadTask.h"
#include "tests/support/LuaTest.h"
#include "tests/support/TempFolder.h"

#include <thread>

// For scripts that work in a folder, their `dir`, and are called back by other threads: they pass `done`.
template <const LuaInterface::Module& (*... modules)()> class JobsTest : public LuaTest<modules...> {
protected:
    JobsTest() {
        MainThreadTask::Init();
        prepare();
    }
    ~JobsTest() override { StopGameCleaner::ClearAll(); }

    void prepare() {
        this->run("dir = '" + folder.path + "/' function done(...) heard = {n = select('#', ...), ...} end");
    }

    // Plays frames until `done` is called, and gives its arguments as `run` would; bytes in brackets.
    std::string await(const std::string& chunk) {
        const std::string failure = this->run("heard = nil " + chunk);
        if (!failure.empty()) return failure;
        for (int i = 0; i < 30'000 && this->run("return not heard") == "true"; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            this->engine.Step(0.01f);
        }
        return this->run(
            "for i = 1, heard.n do "
            "    if type(heard[i]) == 'userdata' then heard[i] = '[' .. heard[i]:get_string() .. ']' end "
            "end return unpack(heard, 1, heard.n)");
    }

    TempFolder folder;
};
