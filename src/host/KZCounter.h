#pragma once

#include <functional>

using CounterHandle = std::function<void()>;

// Fires after a period of time, or after a number of ticks: once, or again and again.
class KZCounter {
public:
    explicit KZCounter(float fPeriodTime) : m_fPeriodTime(fPeriodTime) {}
    explicit KZCounter(int iTotalTick) : m_iTotalTick(iTotalTick) {}

    CounterHandle EventTrigger;
    void SetPause(bool bPause) { m_bPause = bPause; } // it neither counts nor fires
    void SetLoop(bool bLoop) { m_bLoop = bLoop; }     // otherwise it pauses itself once it has fired

    // These count, and say whether it fired. Only the first one counts time.
    bool Tick(float deltaTime);
    bool IncCounter(int iCount);

    void Restart(); // counts from the start
    void Reset();   // forgets the period and the number of ticks too: it never fires again

private:
    void fire();

    float m_fPeriodTime = 0, m_fElapsedTime = 0;
    int m_iTotalTick = 0, m_iCurTick = 0;
    bool m_bPause = false, m_bLoop = false;
};
