#pragma once

#include "engine/EngineObject.h"
#include "engine/bundles/BundleData.h"

namespace OmbraEngine {

class AssetBundle;

// Contents that were read and decoded beforehand, by the attributes that name them.
using DecodedContents = std::map<pugi::xml_attribute, std::any>;

// Makes assets of a bundle from their elements: first all objects, then their fields, so that a reference may
// lead to what stands further down. What it doesn't understand it logs, and goes on.
class AssetMaker {
public:
    AssetMaker(AssetBundle& bundle, const BundleData& data, StoredClasses classes, DecodedContents contents);

    Ref<EngineObject> make(pugi::xml_node asset); // still empty; null when its class can't be made
    void fill(); // all that were made; an IOException when a file can't be read

private:
    class Value;
    struct Made {
        Ref<EngineObject> object;
        pugi::xml_node element;
        const EngineObject* asset; // that it is, or is a part of
    };

    void makeParts(SceneNode& node, pugi::xml_node element, const EngineObject& asset);
    void giveWords();
    void refuseClass(pugi::xml_node element, const TypeInfo* type) const;
    // How a line of the log begins.
    std::string about(pugi::xml_node object, std::string_view className) const;

    AssetBundle& m_bundle;
    const BundleData& m_data;
    const StoredClasses m_classes;
    DecodedContents m_contents;
    std::vector<Made> m_made;
};

} // namespace OmbraEngine
