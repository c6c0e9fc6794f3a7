/*
 * Adds up time or ticks until the limit is reached, then calls the trigger and starts over or
 * pauses.
 */
#include "host/KZCounter.h"

bool KZCounter::Tick(float deltaTime) {
    // Without a period, each call counts as one tick, whatever deltaTime is.
    if (m_fPeriodTime <= 0) return IncCounter(1);
    if (m_bPause) return false;
    m_fElapsedTime += deltaTime;
    if (m_fElapsedTime <= 0 || m_fElapsedTime < m_fPeriodTime) return false;
    fire();
    // The excess is dropped: with a period of 1, reaching 1.3 starts again from 0.
    m_fElapsedTime = 0;
    return true;
}

bool KZCounter::IncCounter(int iCount) {
    if (m_iTotalTick == 0 || m_bPause) return false;
    m_iCurTick += iCount;
    if (m_iCurTick < m_iTotalTick) return false;
    fire();
    return true;
}

void KZCounter::fire() {
    if (EventTrigger) EventTrigger();
    m_iCurTick = 0;
    m_bPause = !m_bLoop; // the trigger may have decided on that
}

void KZCounter::Restart() {
    m_fElapsedTime = 0;
    m_iCurTick = 0;
    m_bPause = false;
}

void KZCounter::Reset() {
    m_fPeriodTime = m_fElapsedTime = 0;
    m_iTotalTick = m_iCurTick = 0;
}
