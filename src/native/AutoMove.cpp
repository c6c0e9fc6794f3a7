/*
 * Keeps one current map behind a mutex and answers questions about it. Loading happens outside of
 * the lock, so that other threads can go on asking the old map until the new one is swapped in.
 */
#include "native/AutoMove.h"

#include "native/NativeLog.h"
#include "native/PackFs.h"

#include <mutex>

using namespace OrvelMobile;

namespace {

std::mutex mutex;
MapData current;

} // namespace

void AutoMove::useMapOf(const std::string& scene) {
    const std::string folder = "maps/" + scene;
    MapData map;
    // Without a scene, without a map.xml or after an exception, `map` stays the empty one, and it
    // still replaces the map of the scene before.
    if (!scene.empty() && PackFs::shared().exists(folder + "/map.xml"))
        attempt("load the map", folder, [&] {
            map = MapData(PackFs::shared(), folder);
            return true;
        });
    const std::lock_guard lock(mutex);
    // The old map ends up in `map`, which was declared before the guard and so is freed after the
    // unlock.
    std::swap(current, map);
}

bool AutoMove::exp_GetBitImagePixel(int index, float x, float z) {
    const std::lock_guard lock(mutex);
    return current.isSet(index, x, z);
}

MapData::Ground AutoMove::exp_GetHeightMapHeightAndNormal(float x, float z, int index) {
    const std::lock_guard lock(mutex);
    return index == 0 ? current.groundAt(x, z) : MapData::Ground();
}

Bounds AutoMove::groundBounds() {
    const std::lock_guard lock(mutex);
    return current.groundBounds();
}
