#pragma once

#include "engine/Component.h"
#include "engine/graphics/Material.h"

namespace OmbraEngine {

// Throws a material onto what lies along the +Z of its node, through a lens like a camera's. It is only
// recorded.
class Projector final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float nearClipPlane = 0.1f, farClipPlane = 100;
    float fieldOfView = 60, aspectRatio = 1;
    bool orthographic = false;
    float orthographicSize = 10;
    int ignoredLayers = 0;
    Ref<Material> material;

protected:
    void letGo() override;
};

} // namespace OmbraEngine
