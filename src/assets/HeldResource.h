#pragma once

#include "assets/ResourceManager.h"

// A resource id, and the manager that it must go back to: that of the next game counts anew.
struct HeldResource {
    Weak<AssetUtility::ResourceManager> manager;
    std::int32_t id = 0;

    void release() {
        if (const std::int32_t held = std::exchange(id, 0); held != 0 && manager)
            manager->AsyncReleaseResourceManually(held);
    }
};
