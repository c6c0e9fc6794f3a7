#include "util/object/ReleaseLater.h"

#include <mutex>
#include <vector>

namespace {
std::mutex dyingLock;
auto& dying = *new std::vector<Ref<Object>>; // what is left when the program ends isn't worth freeing
} // namespace

void releaseLater(Ref<Object> object) {
    const std::lock_guard lock(dyingLock);
    dying.push_back(std::move(object));
}

void releaseNow() {
    std::vector<Ref<Object>> now;
    do {
        now.clear(); // outside the lock: what is freed may drop others
        const std::lock_guard lock(dyingLock);
        now.swap(dying);
    } while (!now.empty());
}
