#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/physics/Terrain.h"
#include "engine/rendering/Renderer.h"
#include "host/events/CustomOmbraEvent.h"
#include "util/object/OwnRef.h"

#include <set>

// The looks that a map can have, such as its seasons; MapPresetsHelper switches between them. A look changes
// the map's shared materials themselves, so a clone of each is kept as it was authored.
class MapPresets final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();
    using Material = OmbraEngine::Material;

    struct MaterialRef {
        static TypeInfo Type;
        static std::span<const Field> fields();
        Weak<OmbraEngine::Renderer> renderer;
        int idInRenderer = 0; // among its shared materials
    };
    static Material* GetMaterialFromRef(const MaterialRef& ref); // null when it leads nowhere

    // An empty or missing path stands for that of the first preset.
    struct MapPreset final : Object {
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }
        static std::span<const Field> fields();
        std::string name;
        std::vector<std::string> materialPaths;            // one for each material reference
        std::vector<std::string> terrainSplatTexturePaths; // of four layers, then the first one's normal map
    };

    // A component that came from no bundle has none of the lists until it is given them.
    Weak<OmbraEngine::Terrain> terrain;
    std::optional<std::vector<MaterialRef>> materialRefs;
    std::optional<std::vector<OwnRef<MapPreset>>> presets; // the first is the map as authored

    // These two are only kept for scripts.
    using MapPresetChangedEvent = OmbraEngineEx::Events::NamedEvent<"MapPresets+MapPresetChangedEvent", bool>;
    OmbraEngineEx::Events::OwnEvent<MapPresetChangedEvent> onFinish;
    std::optional<std::vector<Ref<Material>>> materials;

    // Maps that share a material share its clone. It goes with the last of them, which leaves the materials
    // and the ground as they were authored.
    bool takeClones(); // once; false when an earlier map has one of them, and may have changed the look
    Material* GetOriginMaterial(std::int32_t instanceID) const;
    static void takeLook(Material& target, const Material& source);

    void OnLoaded() override;
    void Start() override { takeClones(); }

private:
    void letGo() override;

    struct MaterialClone;
    struct GroundLayers;
    template <class Kept, class Asset> void hold(Asset& original);
    struct Clones {
        bool taken = false, areShared = false;
        std::set<std::shared_ptr<void>> held;
    };
    NotCopied<Clones> m_clones;
};
