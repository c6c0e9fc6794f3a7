/*
 * Ends a drama through CallLua2ReleaseResource, at once or from an update, and does nothing once
 * hasEnded() is true.
 */
#include "world/drama/CGLuaDrama.h"

constinit TypeInfo CGLuaDrama::Type{describe<CGLuaDrama, WDrama>("CGLuaDrama")};

void CGLuaDrama::Stop() {
    if (!hasEnded()) CallLua2ReleaseResource();
}

void CGLuaDrama::DelayStop() {
    if (!hasEnded()) m_run.isDelayStop = true;
}

void CGLuaDrama::OnUpdate() {
    if (!hasEnded() && (IsFinish() || (m_run.isDelayStop && CanForceStop()))) CallLua2ReleaseResource();
}
