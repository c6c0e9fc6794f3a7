#pragma once

#include "host/lua/Class.h"

// Measures, frame by frame, how long the scripts run. What was recorded stays until the next start.
struct LuaCodeSampler {
    static TypeInfo Type;
    template <class V> using Out = LuaInterface::Out<V>;

    static void StartRecord();
    static void StopRecord();

    // The number of frames, and for each the seconds it took, those spent in Lua, and the calls into Lua. The
    // overhead is what one such call costs more because it is measured.
    static int GetRecordedData(Out<float>& overhead, Out<std::vector<float>>& frameTimes,
                               Out<std::vector<float>>& luaCodeTimes, Out<std::vector<int>>& luaCodeCounts);

    // For a profiler of the engine, which there is none of here. The two kinds of sampling exclude each
    // other.
    static void StartOmbraProfilerSampling();
    static void StopOmbraProfilerSampling();
};
