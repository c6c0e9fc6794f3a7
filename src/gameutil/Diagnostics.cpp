/*
 * Gives scripts counters, dumps and checks for finding faults, along with a few device calls.
 * Vibration and plugin events are recorded in the engine's DeviceCalls. The dumps go to the assets
 * folder, and the check of skill effects runs as a routine over many frames. Several names in the
 * table lead to functions that do nothing, so that scripts can go on calling them.
 */
#include "assets/ResourceManager.h"
#include "engine/DeviceCalls.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "files/AFileWrapper.h"
#include "gameutil/GameUtil.h"
#include "host/DeadLockDetector.h"
#include "host/StartConfig.h"
#include "host/XmlElement.h"
#include "host/lua/EntryPoint.h"
#include "host/screen/Movies.h"
#include "native/File.h"
#include "util/StackTrace.h"

#include <algorithm>
#include <fstream>

#include <fmt/format.h>
#include <malloc.h>
#include <map>

using LuaInterface::Out;
using OmbraEngine::DeviceCalls;
using OmbraEngine::enginePart;

namespace GameUtil {

namespace {

// ---- The device

void Vibrate() { ++enginePart<DeviceCalls>().vibrations; }

void IssuePluginEvent(lua_State* L) {
    // The first argument is checked for its kind and not used further: nil and a light userdata
    // both pass.
    if (!lua_isnil(L, 1) && !lua_islightuserdata(L, 1)) luaL_typerror(L, 1, "lightuserdata");
    const int event = LuaInterface::LuaValue<int>::read(L, 2);
    DeviceCalls& calls = enginePart<DeviceCalls>();
    ++calls.pluginEvents;
    // Just the latest event is kept, while the counter above goes on growing.
    calls.lastPluginEvent = event;
}

void PlayFullScreenMovie(lua_State* L) {
    // The path is copied into a string of its own, and all three arguments are checked before the
    // film starts.
    const std::string path(testedText(L, 1, "PlayFullScreenMovie: #1 param must be string"));
    if (!lua_isboolean(L, 2)) raiseBare(L, "PlayFullScreenMovie: #2 param must be boolean");
    if (!lua_isnumber(L, 3)) raiseBare(L, "PlayFullScreenMovie: #3 param must be FullScreenMovieScalingMode");
    using enum Movies::ControlMode;
    // True lets input end the film; false plays it without controls.
    Movies::PlayFullScreenMovieHandHeld(path, lua_toboolean(L, 2) ? CancelOnInput : Hidden,
                                        LuaInterface::LuaValue<Movies::ScalingMode>::read(L, 3));
}

// ---- Memory, and the objects that scripts hold

std::size_t allocatedBytes() {
    const auto heap = mallinfo2();
    // The C library counts large blocks, mapped one by one, apart from the heap. With 3 MB in use
    // on the heap and 5 MB mapped the result is 8 MB.
    return heap.uordblks + heap.hblkhd;
}

void saveDump(std::string_view file, std::string_view text) {
    // With an empty folder the path below would be "/typecount.txt", in the root of the file
    // system.
    if (EntryPointParam::AssetsPath.empty()) throw InvalidOperationException("there is no assets folder yet");
    OrvelMobile::replaceFile(fmt::format("{}/{}", EntryPointParam::AssetsPath, file), text);
    OmbraEngine::Log::warning(fmt::format("save to {}", file));
}

void PrintObjMapTypesInfo() {
    const std::vector<Object*> objects = LuaInterface::LuaStatic::GetObjs();
    // The map keeps names in alphabetical order, which the sort below relies on for ties.
    std::map<std::string_view, int> counts;
    for (const Object* object : objects) ++counts[object->type().shortName()];
    std::vector<std::pair<std::string_view, int>> rows(counts.begin(), counts.end());
    // Largest count first. The sort is stable, so equal counts stay alphabetical: A 2, B 5, C 2
    // comes out as B, A, C.
    std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row.second; });
    std::string text = fmt::format("objcount: {}\n", objects.size());
    for (const auto& [name, count] : rows) text += fmt::format("Type: {}, count: {}\n", name, count);
    saveDump("typecount.txt", text);
}

// The objects whose way into Lua was traced: the bridge traces none.
void PrintObjTraceInfo() { saveDump("objtracecount.txt", "objcount: 0\n"); }

// ---- Left in the table for the scripts that call them. Memory is freed as soon as it is let go.

void nothing() {}
// Both arguments must still be text, or the script gets an error; nothing else happens.
void PexoAddSceneData(lua_State* L) {
    LuaInterface::checkText(L, 1);
    LuaInterface::checkText(L, 2);
}
void GetStringCacheSize(Out<int>&, Out<int>&) {}

// Loads the effects of all skills, one at a time. Its file names each before it is loaded, so that the last
// line tells which of them has ended the game.
OmbraEngine::Routine checkSkillEffects() {
    using OmbraEngine::Log;
    // The path is held in the routine itself, so the report stays one file over all its frames.
    const std::string report = EntryPointParam::AssetsPath + "/checkskillgfx.txt";
    // Each call opens the file, writes, flushes and closes it, so a line has left the process
    // before the next load begins. Appending is the default.
    const auto write = [&report](const std::string& text, std::ios::openmode mode = std::ios::app) {
        if (!(std::ofstream(report, mode) << text << std::flush))
            throw IOException(report + " cannot be written");
    };
    // Empties the report of an earlier run, as all later writes append. It also fails at once if
    // the file can't be written.
    write("", std::ios::trunc);

    const Ref<XmlElement> root = XmlElement::Parse(AFileWrapper::af_ReadAllText("Configs/SkillGfxData.xml"));
    int count = 0;
    for (pugi::xml_node effect = root->node.child("SkillGfx"); effect;
         effect = effect.next_sibling("SkillGfx")) {
        const std::string path = effect.attribute("FilePath").value();
        // An effect with a missing or empty FilePath is neither loaded nor counted.
        if (path.empty()) continue;
        ++count;
        Log::warning("gfx load: " + path);
        write(path + "\n");
        const auto isOver = std::make_shared<bool>(false); // a stop may end the routine before the load
        // If the callback runs before this returns, the loop below doesn't wait at all; otherwise
        // the routine looks again once per frame.
        AssetUtility::ResourceManager::Instance().AsyncLoadResourceAndCleanUp(
            path, {}, [isOver](auto* asset) {
                // A failed load is logged and the check goes on, since isOver is set in both
                // cases.
                if (!asset) Log::warning("load failed");
                *isOver = true;
            });
        while (!*isOver) co_await OmbraEngine::nextFrame();
    }
    // The count is of loads tried, failed ones included.
    const std::string summary = fmt::format("Check skill gfx finished, count = {}", count);
    Log::warning(summary);
    write(summary);
}
// Returns to the script at once; the end of the check shows in the log and the report.
void CheckSkillGfx() { entryPoint().StartRoutine(checkSkillEffects()); }

} // namespace

Family diagnosticFunctions() {
    static constexpr Function all[]{
        entry<&Vibrate>("Vibrate"),
        entry<&IssuePluginEvent>("IssuePluginEvent"),
        entry<&PlayFullScreenMovie>("PlayFullScreenMovie"),

        entry<&allocatedBytes>("GetMonoTotalMemory"),
        entry<&allocatedBytes>("GetUsedHeap"),
        entry<&LuaInterface::LuaStatic::GetObjCount>("GetObjMapCount"),
        entry<&PrintObjMapTypesInfo>("PrintObjMapTypesInfo"),
        entry<&PrintObjTraceInfo>("PrintObjTraceInfo"),
        entry<&hostStackTrace>("GetQuellStackTrace"),
        entry<&DeadLockDetector::Start>("StartDeadLockDetect"),
        entry<&DeadLockDetector::SetActive>("SetDeadLockDetectActive"),

        entry<&nothing>("GC"),
        entry<&nothing>("JavaGC"),
        entry<&nothing>("BeginSample"),
        entry<&nothing>("EndSample"),
        entry<&PexoAddSceneData>("PexoAddSceneData"),
        entry<&GetStringCacheSize>("GetStringCacheSize"),
        entry<&CheckSkillGfx>("CheckSkillGfx"),
    };
    return all;
}

} // namespace GameUtil
