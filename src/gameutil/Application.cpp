/*
 * Gives scripts the life cycle of the game, its timers, its clocks and the control of screen
 * sleep. Most functions are thin: they check or convert arguments and pass the work to the running
 * EntryPoint, to the time manager or to the sleep manager. What goes through entryPoint() needs a
 * started application and throws otherwise. applicationFunctions collects them all in one table of
 * names.
 */
#include "game/KZGame.h"
#include "gameutil/GameUtil.h"
#include "host/lua/EntryPoint.h"
#include "host/screen/SleepTimeoutManager.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <thread>

using LuaInterface::LuaRegistryRef;
using LuaInterface::Unchecked;

namespace GameUtil {

// Callers get a reference or an exception, so none has to test for null. The instance is looked up
// at each call and not stored.
EntryPoint& entryPoint() {
    EntryPoint* instance = EntryPoint::Instance();
    return instance ? *instance : throw NullReferenceException("the application has not started");
}

namespace {

// ---- Life cycle

void PauseTrigger() {} // for a debugger to stop at

void Sleep(double seconds) {
    // Rounded to whole milliseconds: 0.0014 s sleeps 1 ms, and 0.0004 s becomes 0.
    const double milliseconds = std::nearbyint(seconds * 1000);
    // Written as a negated range so that NaN is refused too, since every comparison with it is
    // false. The upper limit is the largest 32-bit signed number, nearly 25 days in milliseconds.
    if (!(milliseconds >= 0 && milliseconds <= 2147483647))
        throw ArgumentOutOfRangeException("seconds", "this can't be slept");
    // This blocks the calling thread for the whole time.
    std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(milliseconds));
}

void RestartGame() { entryPoint().RestartGame(); }
void StopGame() { entryPoint().StopGame(); }

// ---- Timers of the game. The callback gets the parameter, or nil.

template <bool late> int addTimer(lua_State* L) {
    // The interval and the callback are both checked before any reference is made, so a wrong
    // argument leaves nothing behind in the registry. A missing `once` counts as false.
    const auto interval = static_cast<float>(luaL_checknumber(L, 1));
    const bool once = lua_toboolean(L, 2);
    LuaInterface::CheckFunction(L, 3);
    // The value is first copied to the top of the stack, where CreateRef takes it from, so the
    // arguments keep their places.
    const auto keep = [L](int index) {
        lua_pushvalue(L, index);
        return LuaRegistryRef::CreateRef(L);
    };
    LuaRegistryRef callback = keep(3), parameter;
    // The reference stays empty for nil or a missing argument. A parameter of false is not nil and
    // is kept.
    if (!lua_isnoneornil(L, 4)) parameter = keep(4);
    // The script gets the timer's id, which RemoveGlobalTimer and ResetGlobalTimer take.
    lua_pushinteger(L,
                    entryPoint().AddTimer(interval, once, std::move(callback), std::move(parameter), late));
    return 1;
}

void RemoveGlobalTimer(Unchecked<int> id) { entryPoint().RemoveTimer(id); }
void ResetGlobalTimer(Unchecked<int> id) { entryPoint().ResetTimer(id); }

// ---- Clocks

double getCurTime() { return FrameClock::CurTime; }
float getDeltaTime() { return FrameClock::DeltaTime; }
int getFrameCount() { return FrameClock::FrameCount; }
bool IsAfterLastUpdate() { return entryPoint().IsAfterLastUpdate(); }

int GetServerGMTTime() { return KZGame::Instance().TimeMgr.GetServerGMTTime(); }
double GetServerDeltaTime(Unchecked<double> serverTime) {
    // Stores the difference for the whole game and returns it as well: a server time of 5000
    // against a local 3000 gives 2000, and a server that is behind gives a negative number.
    return KZTimeManager::ServerDeltaTime = serverTime - KZTimeManager::GetMillisecondsFromEpoch();
}
void SetTimeZoneBias(Unchecked<int> minutes) { KZGame::Instance().TimeMgr.SetTimeZoneBias(minutes); }

int GetTickCount() { return toInteger<std::int32_t>(KZTimeManager::GetMillisecondsFromStart()); }

// Two time stamps that go into what is sent to the server. The first one is held within 31 bits, as the
// server has always seen it; the second is the low 16 bits of the time since the start.
void GetServerSendTime(Unchecked<double> clockDifference, LuaInterface::Out<std::uint32_t>& serverTime,
                       LuaInterface::Out<std::uint16_t>& sinceStart) {
    const double milliseconds = clockDifference + KZTimeManager::GetMillisecondsFromEpoch();
    // The clamp works on the double, before the conversion, so a sum of 3000000000 becomes
    // 2147483647 and doesn't wrap.
    serverTime.value = toInteger<std::uint32_t>(std::clamp(milliseconds, -2147483648.0, 2147483647.0));
    // It starts again from 0 every 65536 ms: 70000 ms after the start it is 4464.
    sinceStart.value = toInteger<std::uint16_t>(KZTimeManager::GetMillisecondsFromStart());
}

// (seconds since 1970, or nothing for now): year, month, day, weekday from Sunday 0, hour, minute, second
int SystemLocalTime(lua_State* L) {
    // Text that reads as a number is taken as one; anything else means now.
    const double seconds = lua_isnumber(L, 1) ? lua_tonumber(L, 1) : KZTimeManager::GetSecondsFromEpoch();
    // Rounding to milliseconds comes before the floor, so a value a hair below a full second isn't
    // pushed back by one: 1.9996 gives 2, while 1.9994 gives 1. The floor also takes times before
    // 1970 downwards, -0.5 to -1.
    const auto instant = toInteger<std::time_t>(std::floor(std::nearbyint(seconds * 1000) / 1000));
    std::tm local{};
    if (!localtime_r(&instant, &local)) throw ArgumentOutOfRangeException("seconds", "there is no such date");
    // The C library counts years from 1900 and months from 0, hence the two corrections.
    for (const int part : {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_wday,
                           local.tm_hour, local.tm_min, local.tm_sec})
        lua_pushinteger(L, part);
    // This is the number of values pushed above, and has to change with the list.
    return 7;
}

// ---- How long the screen may sleep

int AddSleepTimeoutController() { return SleepTimeoutManager::Instance().addController(); }
void SetSleepTimeoutController(Unchecked<int> id, Unchecked<int> priority, Unchecked<int> type) {
    SleepTimeoutManager::Instance().setController(id, priority, type);
}
void RemoveSleepTimeoutController(Unchecked<int> id) { SleepTimeoutManager::Instance().removeController(id); }

} // namespace

Family applicationFunctions() {
    static constexpr Function all[]{
        // A function bound with entry gives its return value to the script, as GetTickCount does.
        // addTimer and SystemLocalTime push their results themselves and return how many there
        // are, so they are bound through guarded instead.
        entry<&PauseTrigger>("PauseTrigger"),
        entry<&Sleep>("Sleep"),
        entry<&RestartGame>("RestartGame"),
        entry<&StopGame>("StopGame"),

        {"AddGlobalTimer", LuaInterface::LuaStatic::guarded<addTimer<false>>},
        {"AddGlobalLateTimer", LuaInterface::LuaStatic::guarded<addTimer<true>>},
        entry<&RemoveGlobalTimer>("RemoveGlobalTimer"),
        entry<&ResetGlobalTimer>("ResetGlobalTimer"),
        entry<&KZTimerList::GetAllDebugInfo>("GetAllTimerDebugInfo"),
        entry<&KZTimerList::total_count>("GetTotalTimerCount"),

        entry<&getCurTime>("getCurTime"),
        entry<&getDeltaTime>("getDeltaTime"),
        entry<&getFrameCount>("getFrameCount"),
        entry<&IsAfterLastUpdate>("IsAfterLastUpdate"),
        entry<&GetServerGMTTime>("GetServerGMTTime"),
        entry<&KZTimeManager::GetMillisecondsFromEpoch>("GetMillisecondsFromEpoch"),
        entry<&GetTickCount>("GetTickCount"),
        entry<&GetServerSendTime>("GetServerSendTime"),
        entry<&GetServerDeltaTime>("GetServerDeltaTime"),
        entry<&SetTimeZoneBias>("SetTimeZoneBias"),
        {"SystemLocalTime", LuaInterface::LuaStatic::guarded<SystemLocalTime>},

        entry<&AddSleepTimeoutController>("AddSleepTimeoutController"),
        entry<&SetSleepTimeoutController>("SetSleepTimeoutController"),
        entry<&RemoveSleepTimeoutController>("RemoveSleepTimeoutController"),
    };
    return all;
}

} // namespace GameUtil
