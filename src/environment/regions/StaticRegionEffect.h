#pragma once

#include "environment/regions/RegionEffect.h"

namespace MapEditor {

// Draws the outline of its shape as an upright band, a child for each piece of it.
class StaticRegionEffect final : public RegionEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void SetShape(Shape shape) override;    // throws for one that has no outline, and keeps the former
    void SetVisible(bool visible) override; // until the next shape
    void ClearShapes() override { SetShape({}); }

private:
    std::vector<Weak<OmbraEngine::MeshRenderer>> m_childMesheRenderers;
};

} // namespace MapEditor
