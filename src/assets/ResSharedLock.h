#pragma once

namespace AssetUtility {

// Lets a large template load alone. It never blocks: its holders are routines of the main thread, which try
// again in a later frame.
class ResSharedLock {
public:
    bool TryLockShadred() {
        if (!m_exclusiveLockState) ++m_sharedLockCount;
        return !m_exclusiveLockState;
    }
    void UnlockShadred() { --m_sharedLockCount; }

    bool TryLockExclusive() {
        if (m_sharedLockCount > 0 || m_exclusiveLockState) return false;
        return m_exclusiveLockState = true;
    }
    void UnlockExclusive() { m_exclusiveLockState = false; }
    bool IsExclusiveLocked() const { return m_exclusiveLockState; }

private:
    int m_sharedLockCount = 0;
    bool m_exclusiveLockState = false;
};

} // namespace AssetUtility
