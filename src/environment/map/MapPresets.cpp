/*
 * Keeps the authored look of a map's materials and ground while its presets change them, and gives
 * it back at the end. takeClones gathers one record for each material and for the terrain's data,
 * and must run before the first change. The records are shared through static lists by the id of
 * the original, and the maps own them together. When the last owner lets go, the destructor of the
 * record restores the original.
 */
#include "environment/map/MapPresets.h"

#include "util/object/Field.h"

#include <map>

using namespace OmbraEngine;

constinit TypeInfo MapPresets::Type{describe<MapPresets, ScriptBehaviour>("MapPresets")};
constinit TypeInfo MapPresets::MaterialRef::Type{describeValue<MaterialRef>("MapPresets+MaterialRef")};
constinit TypeInfo MapPresets::MapPreset::Type{describe<MapPreset, Object>("MapPresets+MapPreset")};

std::span<const Field> MapPresets::MaterialRef::fields() {
    static constexpr Field all[]{
        stored<&MaterialRef::renderer>("renderer"),
        stored<&MaterialRef::idInRenderer>("idInRenderer"),
    };
    return all;
}

std::span<const Field> MapPresets::MapPreset::fields() {
    static constexpr Field all[]{
        stored<&MapPreset::name>("name"),
        stored<&MapPreset::materialPaths>("materialPaths"),
        stored<&MapPreset::terrainSplatTexturePaths>("terrainSplatTexturePaths"),
    };
    return all;
}

std::span<const Field> MapPresets::fields() {
    static constexpr Field all[]{
        stored<&MapPresets::terrain>("terrain"),           stored<&MapPresets::materials>("materials"),
        stored<&MapPresets::materialRefs>("materialRefs"), stored<&MapPresets::presets>("presets"),
        stored<&MapPresets::onFinish>("m_OnFinish"),
    };
    return all;
}

// These two are listed under the id of their original for as long as a map holds them. The last map gives the
// original its look back, since the next one may come from the same loaded bundle.
struct MapPresets::MaterialClone {
    // Weak, so that being listed doesn't keep a clone alive; the maps' held sets do that.
    static inline std::map<std::int32_t, std::weak_ptr<MaterialClone>> all;

    explicit MaterialClone(Material& original)
        : id(original.GetInstanceID()), original(&original), material(make<Material>(original)) {}
    ~MaterialClone() {
        all.erase(id);
        // The original may be gone before its clone, and there is nothing to restore then. The
        // look has to be copied back before the clone is destroyed in the next step.
        if (original && material) takeLook(*original, *material);
        DestroyImmediate(material.get());
    }

    const std::int32_t id;
    const Weak<Material> original;
    const Ref<Material> material;
};

struct MapPresets::GroundLayers {
    static inline std::map<std::int32_t, std::weak_ptr<GroundLayers>> all;

    explicit GroundLayers(TerrainData& original)
        : id(original.GetInstanceID()), original(&original), layers(original.layers) {}
    ~GroundLayers() {
        all.erase(id);
        if (original) original->layers = std::move(layers);
    }

    const std::int32_t id;
    const Weak<TerrainData> original;
    std::vector<TerrainLayer> layers;
};

void MapPresets::takeLook(Material& target, const Material& source) {
    target.Clear(); // copying only adds values, and the snow of one look would stay in the next
    target.CopyPropertiesFromMaterial(source);
}

void MapPresets::OnLoaded() {
    if (!materials) materials.emplace();
    if (!materialRefs) materialRefs.emplace();
    if (!presets) presets.emplace();
}

// Not in OnDestroy, which a map that was never active doesn't get.
void MapPresets::letGo() {
    // Dropping the shares is what restores the originals, for those that no other map holds.
    m_clones.held.clear();
    materials.reset();
}

Material* MapPresets::GetMaterialFromRef(const MaterialRef& ref) {
    if (!ref.renderer || ref.idInRenderer < 0 ||
        ref.idInRenderer >= std::ssize(ref.renderer->sharedMaterials))
        return nullptr;
    const Ref<Material>& material = ref.renderer->sharedMaterials[ref.idInRenderer];
    return material ? material.get() : nullptr;
}

template <class Kept, class Asset> void MapPresets::hold(Asset& original) {
    std::weak_ptr<Kept>& listed = Kept::all[original.GetInstanceID()];
    const bool isListed = !listed.expired();
    const auto kept = isListed ? listed.lock() : std::make_shared<Kept>(original);
    listed = kept;
    // Only a record that is new to this map but was listed already counts as shared. Two slots of
    // one map with the same material find it listed the second time, but the insertion fails and
    // areShared stays as it was. A second map with that material does insert it, and so sets
    // areShared.
    m_clones.areShared |= m_clones.held.insert(kept).second && isListed;
}

bool MapPresets::takeClones() {
    // Both Start and the switching of presets come here. Whichever is later takes nothing anew and
    // gets the same answer.
    if (std::exchange(m_clones.taken, true)) return !m_clones.areShared;
    if (terrain && terrain->terrainData) hold<GroundLayers>(*terrain->terrainData);
    if (materialRefs)
        for (const MaterialRef& ref : *materialRefs)
            if (Material* original = GetMaterialFromRef(ref)) hold<MaterialClone>(*original);
    return !m_clones.areShared;
}

Material* MapPresets::GetOriginMaterial(std::int32_t instanceID) const {
    // The id is that of the original, not of the clone. The list covers all maps, so a clone that
    // another map took is found as well.
    const auto listed = MaterialClone::all.find(instanceID);
    if (listed == MaterialClone::all.end()) return nullptr;
    const Ref<Material>& clone = listed->second.lock()->material;
    return clone ? clone.get() : nullptr;
}
