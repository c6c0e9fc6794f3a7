#pragma once

#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"

// The one component of a class that a game has, on a node that is named after the class. The node is made at
// the first use and goes when the game stops, or with the active scene unless the class makes it survive; the
// next use makes a new one.
template <class T> class SoleComponent {
public:
    static T& get() {
        [[maybe_unused]] static const bool registered = StopGameCleaner::Register(&destroy);
        if (!instance)
            instance = OmbraEngine::SceneNode::Create(std::string(T::Type.shortName()))->AddComponent<T>();
        return *instance;
    }
    static void destroy() {
        if (instance) OmbraEngine::EngineObject::Destroy(instance->sceneNode());
        instance = nullptr;
    }

private:
    static inline Weak<T> instance;
};
