#pragma once

#include "util/Clock.h"

#include <cstdint>
#include <unordered_map>

struct CoolDownItem {
    double CurTime = 0; // seconds left
    float MaxTime = 0;
};

// The clocks of a game beside its frame time: the device's UTC time, the server's time as last heard, the
// time zone that the server uses, and cool-downs that run with the frame time.
class KZTimeManager {
public:
    KZTimeManager();

    // Any thread may ask these.
    static std::int64_t GetSecondsFromEpochL();
    static double GetSecondsFromEpoch();
    static double GetMillisecondsFromEpoch();
    static double GetSecondsFromStart();
    static double GetMillisecondsFromStart(); // since the process started
    static void SetChallengeServerTime(std::int64_t nTime);
    static std::int64_t GetChallengeServerTime();

    static inline std::uint8_t MoveStampSn = 0; // goes into every move command
    static inline double ServerDeltaTime = 0;   // milliseconds

    // The clock that all of them read. The start is then its present time.
    static void setClock(const Clock& clock);

    float TimeScale() const; // the engine's
    void setTimeScale(float scale);

    // `dRecvTime` says when the stamp arrived, in milliseconds since the epoch; 0 means now.
    void OnCmd_ServerTimeStamp(double dRecvTime, std::int32_t time, std::int32_t /*shutdown_timestamp*/) {
        SetServerTime(time, dRecvTime);
    }
    void SetServerTime(std::int32_t iServerTime, double dRecvTime);
    std::int32_t GetServerGMTTime() const;       // the device's own time until the server was heard
    std::int32_t GetSeverTimeStampDelta() const; // 0 until then

    void SetTimeZoneBias(std::int32_t biasInMinutes) { m_iTimeZoneBias = biasInMinutes; }
    std::int32_t GetTimeZoneBias() const { return m_iTimeZoneBias; }

    void SetCoolDownData(std::int32_t cdidx, float curtime, float maxtime);
    const CoolDownItem* GetCoolDownData(std::int32_t idx) const; // null when never set
    void ClearCoolDownData() { m_coolDowns.clear(); }
    bool Tick(float fDeltaTime);

private:
    double m_dRecvTime = 0;
    std::int32_t m_iServerTime = 0;
    std::int64_t m_iTimeError = 0;
    std::int32_t m_iTimeZoneBias;
    std::unordered_map<std::int32_t, CoolDownItem> m_coolDowns;
};
