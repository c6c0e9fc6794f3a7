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

// It is listed under the id of its original for as long as a map holds it.
struct MapPresets::MaterialClone {
    static inline std::map<std::int32_t, std::weak_ptr<MaterialClone>> all;

    explicit MaterialClone(const Material& original)
        : id(original.GetInstanceID()), material(make<Material>(original)) {}
    ~MaterialClone() {
        all.erase(id);
        DestroyImmediate(material.get());
    }

    const std::int32_t id;
    const Ref<Material> material;
};

void MapPresets::OnLoaded() {
    if (!materials) materials.emplace();
    if (!materialRefs) materialRefs.emplace();
    if (!presets) presets.emplace();
}

// Not in OnDestroy, which a map that was never active doesn't get.
void MapPresets::letGo() {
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

void MapPresets::takeClones() {
    if (std::exchange(m_clones.taken, true) || !materialRefs) return;
    for (const MaterialRef& ref : *materialRefs) {
        const Material* original = GetMaterialFromRef(ref);
        if (!original) continue;
        std::weak_ptr<MaterialClone>& listed = MaterialClone::all[original->GetInstanceID()];
        m_clones.held.push_back(listed.expired() ? std::make_shared<MaterialClone>(*original)
                                                 : listed.lock());
        listed = m_clones.held.back();
    }
}

Material* MapPresets::GetOriginMaterial(std::int32_t instanceID) const {
    const auto listed = MaterialClone::all.find(instanceID);
    if (listed == MaterialClone::all.end()) return nullptr;
    const Ref<Material>& clone = listed->second.lock()->material;
    return clone ? clone.get() : nullptr;
}
