/*
 * Creates the effects below one shared root and passes the player's position to those that have
 * hits. RegisterEffect chooses the kind and notes effects with hits in a weak list, which HitAt
 * clears of dead entries before it walks through it. The effects outlive a map but their shapes
 * don't: each remembers the scene that was active when its shape was set, and is cleared when that
 * scene unloads.
 */
#include "environment/regions/RegionEffect.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/MeshFilter.h"
#include "environment/regions/DynamicRegionEffect.h"
#include "environment/regions/StaticRegionEffect.h"
#include "host/StopGameCleaner.h"
#include "util/math/TravelPace.h"

using namespace OmbraEngine;

namespace MapEditor {

constinit TypeInfo RegionEffect::Type{describe<RegionEffect, ScriptBehaviour>("MapEditor.RegionEffect")};

namespace {

constexpr int effectLayer = 15;

Weak<SceneNode> goRoot;
std::vector<Weak<RegionEffect>> effectsWithHits;
TravelPace hitPace; // outlives a stop

// Exists only for its initialiser, which does the registering.
const bool regionsAreRegistered = StopGameCleaner::Register(RegionEffect::ClearStaticState);

SceneNode& newEffectNode(std::optional<std::string> name, const SceneNode& parent) {
    SceneNode& node = *SceneNode::Create(std::move(name), parent.transform());
    node.setLayer(effectLayer);
    return node;
}

} // namespace

// Only a weak reference is kept, so after ClearStaticState the next call makes a new root.
SceneNode& RegionEffect::root() {
    if (!goRoot) {
        goRoot = SceneNode::Create("RegionEffectRoot");
        DontDestroyOnLoad(goRoot.get());
    }
    return *goRoot;
}

RegionEffect* RegionEffect::RegisterEffect(Material* mat, bool hasHitEffect) {
    const SceneNode& parent = root();
    if (isNull(mat)) throw NullReferenceException("a region effect needs a material");
    TypeInfo& kind = hasHitEffect ? DynamicRegionEffect::Type : StaticRegionEffect::Type;
    auto* effect = static_cast<RegionEffect*>(newEffectNode(mat->name(), parent).AddComponent(kind));
    effect->m_material = mat;
    // Only these need the player's position; a static effect is never in the list.
    if (hasHitEffect) effectsWithHits.emplace_back(effect);
    return effect;
}

void RegionEffect::keepShapeWithMap() {
    struct MapsThatGo {
        // Added in the constructor, so once for each MapsThatGo and not again with each shape.
        explicit MapsThatGo(Engine& engine) { engine.scenes.sceneUnloaded.add(&clearShapesOf); }
    };
    enginePart<MapsThatGo>();
    m_map = Engine::current().scenes.GetActiveScene();
}

void RegionEffect::clearShapesOf(Scene map) {
    // Searches by type, since the list of effects with hits lacks the static ones.
    for (EngineObject* object : FindObjectsOfTypeAll(&Type)) {
        auto& effect = static_cast<RegionEffect&>(*object);
        if (!effect.destroyed() && effect.m_map == map) effect.ClearShapes();
    }
}

void RegionEffect::HitAt(Vector3 position) {
    if (!hitPace.isDueAt(position)) return;
    // Must come before the loop, which dereferences the entries without a test.
    std::erase_if(effectsWithHits, [](const Weak<RegionEffect>& effect) { return !effect; });
    for (const Weak<RegionEffect>& effect : effectsWithHits) effect->HitAtInternal(position);
}

void RegionEffect::ClearStaticState() {
    // The effects and the cached cells all stand below this root and go with it, so the lists need
    // only be emptied.
    Destroy(std::exchange(goRoot, nullptr).get());
    effectsWithHits.clear();
    DynamicRegionEffect::forgetCache();
}

// The piece comes without a material. The caller sets it: a static effect shares its own, a
// dynamic one gives each cell a copy.
MeshRenderer& RegionEffect::addPiece(std::string name, Mesh& mesh) {
    SceneNode& node = newEffectNode(std::move(name), *sceneNode());
    node.AddComponent<MeshFilter>()->sharedMesh = &mesh;
    MeshRenderer& renderer = *node.AddComponent<MeshRenderer>();
    renderer.shadowCastingMode = 0;
    renderer.receiveShadows = false;
    return renderer;
}

} // namespace MapEditor
