#pragma once

#include "engine/SceneNode.h"
#include "engine/graphics/Material.h"
#include "engine/rendering/OwnCopies.h"
#include "util/math/Bounds.h"

namespace OmbraEngine {

// How much a reflection probe counts at a place. No query finds one.
struct ReflectionProbeBlendInfo {
    static TypeInfo Type;
    Weak<Component> probe;
    float weight = 0;
};

// What draws a node, with a list of materials. It is no Behaviour, and has a switch of its own.
class Renderer : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool enabled() const;
    void setEnabled(bool enabled);
    void hide();   // for a while, as a window does that fades out
    void reveal(); // takes that back, unless somebody has switched it since

    // The box in the world around what it draws, computed when asked.
    virtual Bounds bounds() const = 0;
    Matrix4x4 localToWorldMatrix() const;
    Matrix4x4 worldToLocalMatrix() const;
    bool isPartOfStaticBatch() const;
    bool isVisible() const; // to any enabled camera; computed when asked, too

    // The materials as they are, perhaps shared with others. A slot may be empty.
    using Materials = std::vector<Ref<Material>>;
    Materials sharedMaterials;
    Material* sharedMaterial() const; // the first
    void setSharedMaterial(Material* material);

    // The same slots, to be changed for this renderer alone: it first gets clones of its own, once.
    const Materials& materials();
    void setMaterials(Materials list) { sharedMaterials = std::move(list); }
    Material* material();
    // Takes off such a clone what was only passing over the shared material, as a flash does.
    static inline void (*cleanOwnMaterial)(Material& own, const Material& shared) = nullptr;

    ShaderValues propertyBlock; // goes before the values of its materials

    int sortingLayerID = 0;
    std::string sortingLayerName() const;
    void setSortingLayerName(std::string_view name);
    int sortingOrder = 0;

    // For these three, 0 is off and 1 plainly on.
    int shadowCastingMode = 1;
    int motionVectorGenerationMode = 1;
    int lightProbeUsage = 1;

    bool receiveShadows = true;
    bool allowOcclusionWhenDynamic = true;
    int reflectionProbeUsage = 1;
    Weak<SceneNode> lightProbeProxyVolumeOverride;
    Weak<Transform> probeAnchor;
    Color emissiveColor = Color::black(); // as the global illumination takes it
    int lightmapIndex = -1, realtimeLightmapIndex = -1;
    Vector4 lightmapScaleOffset{1, 1, 0, 0}, realtimeLightmapScaleOffset{1, 1, 0, 0};

protected:
    Bounds inWorld(const Bounds& local) const;
    bool switchedOn() const override { return m_enabled; }
    void letGo() override;

private:
    Material* claim(Ref<Material>& slot);

    bool m_enabled = true;
    bool m_isHidden = false; // and was enabled before
    OwnCopies<Material> m_own;
};

} // namespace OmbraEngine
