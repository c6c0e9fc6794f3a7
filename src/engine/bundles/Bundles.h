#pragma once

#include "engine/Log.h"
#include "engine/bundles/StoredClasses.h"
#include "util/ThreadPool.h"
#include "util/object/Weak.h"

#include <map>

namespace OmbraEngine {

class AssetBundle;

// The engine's part for bundles.
struct Bundles {
    StoredClasses classes; // whoever starts the engine says which there are
    std::multimap<std::string, Weak<AssetBundle>, std::less<>> loaded; // by name
    ThreadPool worker{Log::exception};
};

} // namespace OmbraEngine
