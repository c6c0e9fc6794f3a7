#pragma once

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/bundles/AssetBundle.h"
#include "engine/bundles/BundleData.h"
#include "engine/bundles/Bundles.h"

#include <sstream>

// The objects of a bundle text (docs/bundles.md), on the running engine. Its folder's line needs
// "TESTS engine/bundles". Nodes and transforms are always known; what goes wrong is in the log.
//
//     const TestBundle lamps(R"(<bundle name="lamps"> ... </bundle>)",
//                            {&Lamp::Type}, {{"notes.txt", "Hello"}});
//     SceneNode* copy = lamps.clone();
//     Lamp* lamp = lamps.find<Lamp>("bulb");
class TestBundle {
public:
    using Files = std::map<std::string, std::string>;

    TestBundle(std::string_view text, std::vector<TypeInfo*> classes, const Files& files = {})
        : bundle(OmbraEngine::AssetBundle::LoadFromStream(
              std::make_shared<std::istringstream>(pack(text, std::move(classes), files)))),
          assets(bundle->LoadAllAssets()) {}

    template <class T> T* asset(std::size_t index = 0) const { return as<T>(assets.at(index).get()); }
    template <class T> T* find(std::string_view word) const { return as<T>(bundle->find(word)); }
    OmbraEngine::SceneNode* clone(std::size_t index = 0) const { // of a template, in the active scene
        return as<OmbraEngine::SceneNode>(OmbraEngine::EngineObject::Instantiate(assets.at(index).get()));
    }

    // Tells the engine the classes, and gives the packed data.
    static std::string pack(std::string_view text, std::vector<TypeInfo*> classes, const Files& files = {}) {
        using namespace OmbraEngine;
        classes.insert(classes.end(), {&SceneNode::Type, &Transform::Type});
        const StoredClasses& known = enginePart<Bundles>().classes = StoredClasses(classes);
        return BundleData::pack(text, known, [&](const std::string& name) { return files.at(name); });
    }

    const Ref<OmbraEngine::AssetBundle> bundle;
    const OmbraEngine::AssetBundle::Assets assets;
};
