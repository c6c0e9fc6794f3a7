/*
 * Starts a game with a small scripted scene and gives tests the means to run Lua, play frames and
 * look at the log and at Lua globals. The preload script defines the hooks and helpers first;
 * `StartGame` then fills the globals that `global` reads back as C++ objects.
 */
#pragma once

#include "engine/rendering/Camera.h"
#include "tests/support/GameTest.h"
#include "tests/support/Widgets.h"

// A running game with a main camera `eye` that looks at (0, 2, 0) from 20 away, and the UI's `root` canvas
// with its camera `ui`. A frame lasts 0.1 seconds.
class ScreenGame : public GameTest {
protected:
    // The log is emptied last, so that tests count just the lines they cause themselves.
    ScreenGame() {
        start({{"preload", std::string(widgetScript) + R"lua(
            function GetGameDataSendFilter() return {} end
            function EarlyTickGame() end function TickGame() end function LateTickGame() end
            function ReleaseGame() end function FormatFunctionInfo() return '' end
            function node(name, x, y, z)
                local made = SceneNode.SceneNode(name)
                made.position = v3(x, y, z)
                return made
            end
            function canvasOf(camera)
                local canvas = add('Canvas')
                canvas.renderMode, canvas.worldCamera, canvas.planeDistance = 1, camera, 10
                return canvas
            end
            function StartGame()
                eye = node('eye', 0, 2, -20):AddComponent('Camera')
                eye.sceneNode.tag = 'MainCamera'
                root, ui = GUIRoot.GetZARNRoot(), GUIRoot.GetZARNCamera()
            end
            return function() return true end)lua"}});
        log.clear();
    }

    void frames(int count) {
        while (count-- > 0) frame();
    }
    // The result is taken before the frames are played, so it can't show what a callback does in
    // them; that needs another chunk.
    std::string runAndPlay(std::string_view chunk, int count = 1) {
        const std::string result = run(chunk);
        frames(count);
        return result;
    }
    // Counts lines, not occurrences: a line that holds the fragment twice counts once.
    long linesWith(std::string_view fragment) const {
        return std::ranges::count_if(
            log, [&](const std::string& line) { return line.find(fragment) != line.npos; });
    }

    // The guard restores the Lua stack on return, after `as` has read the value at the top.
    template <class T> T* global(const char* name) {
        lua_State* L = LuaInterface::wLua::L->L();
        const LuaInterface::StackGuard stack(L);
        lua_getglobal(L, name);
        return as<T>(LuaInterface::LuaStatic::objectAt(L, -1));
    }
};

inline const std::vector<std::string> emptyLog;
