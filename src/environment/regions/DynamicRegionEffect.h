#pragma once

#include "environment/regions/RegionEffect.h"
#include "environment/regions/SingleDynamicRegionEffect.h"

namespace MapEditor {

// Draws nothing until the player comes near the outline of its shape. Then a cell stands on each edge that he
// is near to. All effects take their cells from one cache, and give them back when he leaves.
class DynamicRegionEffect final : public RegionEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr float s_hitThreshold = 2;
    static constexpr float s_UnhitThreshold = 4; // up to here a circle keeps its cell
    static constexpr float s_heightOffset = 1.5f;

    void SetShape(Shape shape) override;
    void SetVisible(bool visible) override;
    void ClearShapes() override; // destroys its cells, and all those in the cache
    void HitAtInternal(Vector3 position) override;
    void SetEffectScale(float scale);

    static void forgetCache();

private:
    using Cell = SingleDynamicRegionEffect;

    void HitAtRect(const RectData& rect, Vector3 position);
    void HitAtCircle(const CircleData& circle, Vector3 position);
    void HitAtPolygon(const PolygonData& polygon, Vector3 position);
    void place(std::size_t index, Vector3 foot, Vector3 normal);
    Cell RequestDynamicEffect();
    void CacheDynamicEffect(std::size_t index);
    void keepCells(std::size_t count);

    Shape m_shapeData;
    bool m_bVisible = true;
    float m_singleEffectScale = 5;
    std::vector<Cell> m_visibleEffectList;
};

} // namespace MapEditor
