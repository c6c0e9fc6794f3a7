/*
 * Adds up the time spent in Lua for each frame, from a hook that LuaState calls on entering and
 * leaving script code. Beside it, a routine resumes once a frame and notes how long the frame
 * took. Both write into one shared record, indexed by frames since the start, and GetRecordedData
 * copies it out, during a recording or after it.
 */
#include "host/lua/LuaCodeSampler.h"

#include "engine/Engine.h"
#include "host/lua/LuaState.h"
#include "host/tasks/KZRuntime.h"

using LuaInterface::LuaState;

constinit TypeInfo LuaCodeSampler::Type{describeStatic("LuaCodeSampler")};

namespace {

struct LuaTimes {
    std::vector<float> times;
    std::vector<int> counts;
    double enterTime = 0;

    // Needs enter and leave in pairs, as only the latest enter time is kept. Entering at 2.0 and
    // leaving at 2.25 in frame 3 grows both vectors to 4 entries and adds 0.25 to the last. A call
    // that spans frames counts wholly for the frame in which it ends.
    void hear(bool enters, std::size_t frame, double now) {
        if (enters) {
            enterTime = now;
            return;
        }
        if (counts.size() <= frame) {
            counts.resize(frame + 1);
            times.resize(frame + 1);
        }
        ++counts[frame];
        times[frame] += static_cast<float>(now - enterTime);
    }
};

struct Record {
    int startFrame = 0, stopFrame = 0;
    std::vector<float> frameTimes;
    LuaTimes lua;
};
Record record;
bool isRecording = false;
OmbraEngine::RoutineId routine = 0;

const OmbraEngine::Time& engineTime() { return OmbraEngine::Engine::current().time; }
std::size_t frameIndex() { return static_cast<std::size_t>(engineTime().frameCount - record.startFrame); }

void hearLua(bool enters) { record.lua.hear(enters, frameIndex(), engineTime().realtimeSinceStartup()); }

OmbraEngine::Routine recordFrames() {
    // The first entry is close to 0, because last and now are read one right after the other;
    // later ones span from one resumption to the next.
    for (double last = engineTime().realtimeSinceStartup(); isRecording;) {
        const double now = engineTime().realtimeSinceStartup();
        record.frameTimes.resize(frameIndex() + 1);
        record.frameTimes.back() = static_cast<float>(now - std::exchange(last, now));
        co_await OmbraEngine::nextFrame();
    }
}

} // namespace

void LuaCodeSampler::StartRecord() {
    record = {.startFrame = engineTime().frameCount};
    isRecording = true;
    LuaState::codeHook = hearLua;
    if (LuaState::isCalling()) hearLua(true); // the script that asks for it is part of the record
    // Stopping only clears a flag, which the old routine sees when it next resumes. A restart
    // before that would leave two of them writing frame times.
    KZRuntime::Instance()->StopRoutine(routine);
    routine = KZRuntime::Instance()->StartRoutine(recordFrames());
}

void LuaCodeSampler::StopRecord() {
    // The hook is gone before the calling script returns, so its open stretch is closed here.
    if (isRecording && LuaState::isCalling()) hearLua(false);
    LuaState::codeHook = nullptr;
    isRecording = false;
    record.stopFrame = engineTime().frameCount;
}

int LuaCodeSampler::GetRecordedData(Out<float>& overhead, Out<std::vector<float>>& frameTimes,
                                    Out<std::vector<float>>& luaCodeTimes,
                                    Out<std::vector<int>>& luaCodeCounts) {
    frameTimes.value = record.frameTimes;
    luaCodeTimes.value = record.lua.times;
    luaCodeCounts.value = record.lua.counts;

    // Times 1000 pairs of enter and leave on a scratch object, clock readings included, so the
    // record stays as it is.
    constexpr int rounds = 1000;
    LuaTimes scratch;
    const double start = engineTime().realtimeSinceStartup();
    for (int i = 0; i < rounds; ++i)
        for (const bool enters : {true, false}) scratch.hear(enters, 0, engineTime().realtimeSinceStartup());
    overhead.value = static_cast<float>((engineTime().realtimeSinceStartup() - start) / rounds);

    // The running frame is left out during a recording: started at frame 100 and asked at 105,
    // this gives 4; stopped at 105, it gives 5.
    return (isRecording ? engineTime().frameCount - 1 : record.stopFrame) - record.startFrame;
}

void LuaCodeSampler::StartOmbraProfilerSampling() {
    LuaState::codeHook = [](bool) {};
}
void LuaCodeSampler::StopOmbraProfilerSampling() { LuaState::codeHook = nullptr; }
