#pragma once

#include "engine/AsyncOperation.h"
#include "engine/EngineObject.h"
#include "util/Signal.h"

#include <map>

namespace OmbraEngine {

// The assets in use: those that the application brings along, by path, and whatever else was loaded from
// files. They stay in memory until somebody unloads them.
class Resources {
public:
    static TypeInfo Type;

    // Whoever starts the engine says what there is: a path without extension, letter case ignored, and how to
    // load it.
    using Loader = std::function<Ref<EngineObject>()>;
    void add(std::string_view path, Loader load);

    EngineObject* Load(std::string_view path); // the same object while it is loaded; null for other paths
    template <class T> T* Load(std::string_view path) { return as<T>(Load(path)); }

    EngineObject* keep(Ref<EngineObject> asset); // takes in an asset from another source
    void UnloadAsset(EngineObject* asset);

    // At the end of the frame, destroys all that nobody refers to. Those marked DontUnloadUnusedAsset stay.
    Ref<AsyncOperation> UnloadUnusedAssets();
    void unloadUnusedNow(); // the frame loop's part
    Signal<> unloading;     // it begins: caches let go of the assets that they could do without

private:
    struct BuiltIn {
        Loader load;
        Weak<EngineObject> loaded;
    };
    std::map<std::string, BuiltIn, std::less<>> m_builtIn;
    std::map<std::int32_t, Ref<EngineObject>> m_assets; // by their ids
    Ref<AsyncOperation> m_unloading;
};

} // namespace OmbraEngine
