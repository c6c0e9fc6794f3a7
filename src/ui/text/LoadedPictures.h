#pragma once

#include "engine/EngineObject.h"

#include <memory>

namespace OmbraEngine::UI {

// The two halves of a loader are objects, so that scripts can name them.
struct ResourceLoadFunc final : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using Completion = std::function<void(std::int32_t resId, EngineObject* asset)>;
    std::function<std::int32_t(std::string_view path, Completion completion)> call;
};
struct ResourceUnloadFunc final : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::function<void(std::int32_t resId)> call;
};

// Where the pictures of a text come from. Without its first half it loads nothing.
struct PictureLoader {
    static PictureLoader ofResourceManager(); // that of the game that runs now

    Ref<ResourceLoadFunc> load;
    Ref<ResourceUnloadFunc> unload;
};

// The pictures that a component has asked for. They stay loaded until it releases them all.
class LoadedPictures {
public:
    // `arrived` is called only while this is there and still waits for it, and not when the load has failed.
    void load(const PictureLoader& loader, std::string_view path, std::function<void(EngineObject&)> arrived);
    void ignorePending() { m_waiting.reset(); }
    void releaseAll();

private:
    struct Held {
        std::int32_t resId;
        Ref<ResourceUnloadFunc> unload; // the id means nothing to any other
    };
    std::vector<Held> m_held;
    std::shared_ptr<void> m_waiting; // the loads that are under way observe it
};

} // namespace OmbraEngine::UI
