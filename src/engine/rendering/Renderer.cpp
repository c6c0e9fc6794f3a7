/*
 * Keeps what all renderers share: the switch, the material slots and the sorting layer. hide and
 * reveal both work through setEnabled, which forgets a hiding, so a switch made in between wins.
 * material and materials pass the slots through claim, which puts the renderer's own clones into
 * the same list that sharedMaterials shows. Matrices, boxes and visibility are worked out on each
 * call from the transform and the cameras.
 */
#include "engine/rendering/Renderer.h"

#include "engine/SortingLayer.h"
#include "engine/rendering/Camera.h"
#include "util/math/Stored.h"
#include "util/object/Message.h"

namespace OmbraEngine {

constinit TypeInfo ReflectionProbeBlendInfo::Type{
    describeValue<ReflectionProbeBlendInfo>("OmbraEngine.ReflectionProbeBlendInfo")};
constexpr Message rendererMessages[]{message<&Renderer::setEnabled>("set_enabled")};
constinit TypeInfo Renderer::Type{describe<Renderer, Component>("OmbraEngine.Renderer", rendererMessages)};

std::span<const Field> Renderer::fields() {
    static constexpr Field all[]{
        // The first two entries name setters, the others data members. sharedMaterial reaches the
        // first slot alone, sharedMaterials the whole list.
        stored<&Renderer::setEnabled>("enabled"),
        stored<&Renderer::setSharedMaterial>("sharedMaterial"),
        stored<&Renderer::sharedMaterials>("sharedMaterials"),
        stored<&Renderer::sortingLayerID>("sortingLayerID"),
        stored<&Renderer::sortingOrder>("sortingOrder"),
        stored<&Renderer::shadowCastingMode>("shadowCastingMode"),
        stored<&Renderer::motionVectorGenerationMode>("motionVectorGenerationMode"),
        stored<&Renderer::lightProbeUsage>("lightProbeUsage"),
        stored<&Renderer::receiveShadows>("receiveShadows"),
        stored<&Renderer::allowOcclusionWhenDynamic>("allowOcclusionWhenDynamic"),
        stored<&Renderer::reflectionProbeUsage>("reflectionProbeUsage"),
        stored<&Renderer::lightProbeProxyVolumeOverride>("lightProbeProxyVolumeOverride"),
        stored<&Renderer::probeAnchor>("probeAnchor"),
        stored<&Renderer::lightmapIndex>("lightmapIndex"),
        stored<&Renderer::lightmapScaleOffset>("lightmapScaleOffset"),
        stored<&Renderer::realtimeLightmapIndex>("realtimeLightmapIndex"),
        stored<&Renderer::realtimeLightmapScaleOffset>("realtimeLightmapScaleOffset"),
    };
    return all;
}

bool Renderer::enabled() const {
    checkAlive();
    return m_enabled;
}

void Renderer::setEnabled(bool enabled) {
    checkAlive();
    m_enabled = enabled;
    // Any switch ends a hiding, even one to the same value, so that a later reveal does nothing.
    m_isHidden = false;
    refresh();
}

void Renderer::hide() {
    // Read before setEnabled clears the mark. A second hide finds the renderer off but marked, and
    // keeps the mark; one that was off beforehand gets none, and reveal leaves it off.
    const bool wasShown = enabled() || m_isHidden;
    setEnabled(false);
    m_isHidden = wasShown;
}

void Renderer::reveal() {
    if (m_isHidden) setEnabled(true);
}

Matrix4x4 Renderer::localToWorldMatrix() const { return transform()->localToWorldMatrix(); }
Matrix4x4 Renderer::worldToLocalMatrix() const { return transform()->worldToLocalMatrix(); }
bool Renderer::isPartOfStaticBatch() const { return sceneNode()->isPartOfStaticBatch(); }
Bounds Renderer::inWorld(const Bounds& local) const { return local.transformed(localToWorldMatrix()); }

bool Renderer::isVisible() const {
    // Stops at the first camera that sees it.
    return std::ranges::any_of(Camera::allCameras(), [this](const Camera* camera) {
        return camera->sees(*this, camera->frustum());
    });
}

Material* Renderer::sharedMaterial() const {
    return sharedMaterials.empty() || !sharedMaterials.front() ? nullptr : sharedMaterials.front().get();
}

void Renderer::setSharedMaterial(Material* material) {
    // Only the first slot is replaced; the list grows from none to one, and further slots stay.
    if (sharedMaterials.empty()) sharedMaterials.emplace_back();
    sharedMaterials.front() = material;
}

Material* Renderer::claim(Ref<Material>& slot) {
    // Holds the shared material while the slot may be given a clone, so that both can be compared
    // and handed on below.
    const Ref<Material> shared = slot;
    Material* own = m_own.claim(slot);
    // The pointers differ only when the slot has changed hands, so a clone that is already in its
    // slot isn't cleaned again.
    if (own != shared.get() && cleanOwnMaterial) cleanOwnMaterial(*own, *shared);
    return own;
}

const Renderer::Materials& Renderer::materials() {
    for (Ref<Material>& slot : sharedMaterials) claim(slot);
    return sharedMaterials;
}

Material* Renderer::material() { return sharedMaterials.empty() ? nullptr : claim(sharedMaterials.front()); }

// Only the ID is kept, and the name is looked up each time.
std::string Renderer::sortingLayerName() const { return SortingLayer::IDToName(sortingLayerID); }
void Renderer::setSortingLayerName(std::string_view name) { sortingLayerID = SortingLayer::NameToID(name); }

// Derived renderers call this from their own letGo and then drop what they hold besides.
void Renderer::letGo() {
    sharedMaterials.clear();
    propertyBlock.Clear();
}

} // namespace OmbraEngine
