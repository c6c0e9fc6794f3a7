/*
 * Shows only that part of a region's outline which the player is close to. A hit works out the
 * nearest point on the edges of the stored shape, and place stands a cell there, filling the list
 * from index 0 up. Cells wander between an effect's own list and one cache that all effects share,
 * whose nodes hang below an inactive root and so aren't drawn. Both lists hold weak references,
 * therefore a hit throws out the broken cells before anything else uses them.
 */
#include "environment/regions/DynamicRegionEffect.h"

#include "engine/Log.h"

using namespace OmbraEngine;

namespace MapEditor {

constinit TypeInfo DynamicRegionEffect::Type{
    describe<DynamicRegionEffect, RegionEffect>("MapEditor.DynamicRegionEffect")};

namespace {

using Cells = std::vector<SingleDynamicRegionEffect>;

Cells cacheEffectList;
Weak<SceneNode> cacheEffectRoot;

// The root is held weakly and made again once it is gone. It must be inactive, as that alone hides
// the cached cells: their own switches stay on.
Transform* cacheBelow(const SceneNode& root) {
    if (!cacheEffectRoot) {
        cacheEffectRoot = SceneNode::Create("CacheDynamicEffectRoot", root.transform());
        cacheEffectRoot->SetActive(false);
    }
    return cacheEffectRoot->transform();
}

// A cell that has lost its renderer or its mesh can't be used again, so the rest of its node goes
// too.
void dropBrokenCells(Cells& cells) {
    std::erase_if(cells, [](const SingleDynamicRegionEffect& cell) {
        if (cell.isWhole()) return false;
        EngineObject::Destroy(cell.gameObj.get());
        Log::warning("region effect mesh renderer is destroyed!");
        return true;
    });
}

// The exchange empties the list before the first node is destroyed, so nobody finds half destroyed
// cells in it meanwhile.
void destroyCells(Cells& cells) {
    for (const SingleDynamicRegionEffect& cell : std::exchange(cells, {}))
        EngineObject::DestroyImmediate(cell.gameObj.get()); // as a static effect does
}

} // namespace

// Destroys nothing itself. The cache root stands below the common root, which ClearStaticState has
// already given to Destroy.
void DynamicRegionEffect::forgetCache() {
    cacheEffectList.clear();
    cacheEffectRoot = nullptr;
}

// Cells that stand already stay where they are until a later hit moves or caches them.
void DynamicRegionEffect::SetShape(Shape shape) {
    m_shapeData = std::move(shape);
    keepShapeWithMap();
}

void DynamicRegionEffect::SetVisible(bool visible) {
    m_bVisible = visible;
    // Runs over a copy, so the list may change while a node is being switched.
    for (const Cell& cell : Cells(m_visibleEffectList))
        if (cell.gameObj) cell.gameObj->SetActive(visible);
}

// The empty shape matches none of the cases in HitAtInternal, so no new cell comes until SetShape
// is called again.
void DynamicRegionEffect::ClearShapes() {
    m_shapeData = {};
    destroyCells(m_visibleEffectList);
    destroyCells(cacheEffectList);
}

void DynamicRegionEffect::SetEffectScale(float scale) {
    // Written as a negation so that NaN is refused as well.
    if (!(scale > 0)) return Log::warning("Region effect radius cannot be set as negative or zero!");
    if (!m_material) return;
    m_singleEffectScale = scale;
    // Cached cells needn't be scaled here, since RequestDynamicEffect scales each one that it
    // hands out.
    for (Cell& cell : m_visibleEffectList)
        if (cell.isWhole()) cell.SetScale(scale);
}

// ---- Hits

void DynamicRegionEffect::HitAtInternal(Vector3 position) {
    // A hidden effect keeps its cells and caches none. Otherwise a cell that is switched off could
    // reach the cache, and RequestDynamicEffect doesn't switch it on again.
    if (!m_bVisible) return;
    dropBrokenCells(m_visibleEffectList);
    dropBrokenCells(cacheEffectList);
    // RequestDynamicEffect dereferences the material, and letGo may have cleared it.
    if (!m_material) return;
    if (const auto* rect = std::get_if<RectData>(&m_shapeData))
        HitAtRect(*rect, position);
    else if (const auto* circle = std::get_if<CircleData>(&m_shapeData))
        HitAtCircle(*circle, position);
    else if (const auto* polygon = std::get_if<PolygonData>(&m_shapeData))
        HitAtPolygon(*polygon, position);
}

// Tests each side alone, so near a corner two cells can stand. With the centre at 0, length 10 and
// width 6, a player at x 4, z 2 is 1 inside both the right and the forward side: the cells come to
// x 5, z 2 and to x 4, z 3. The other two sides are 9 and 5 away.
void DynamicRegionEffect::HitAtRect(const RectData& rect, Vector3 position) {
    const Vector3 offset = position - rect.center, half{rect.length / 2, 0, rect.width / 2};
    std::size_t placed = 0;
    for (const Vector3 outward :
         {-Vector3::forward(), Vector3::right(), Vector3::forward(), -Vector3::right()}) {
        // Index 0 is x and 2 is z: across leads through the side, along runs beside it.
        const int across = outward.x == 0 ? 2 : 0, along = 2 - across;
        const float beyond = dot(offset, outward) - half[across];
        if (std::abs(beyond) < s_hitThreshold && std::abs(offset[along]) < half[along])
            place(placed++, position - outward * beyond, -outward);
    }
    keepCells(placed);
}

// The two thresholds keep the cell from flickering at the limit. With radius 5, a player 6.5 from
// the centre gets a cell on the circle, at 8 it stays where it was, and at 9.5 it goes to the
// cache.
void DynamicRegionEffect::HitAtCircle(const CircleData& circle, Vector3 position) {
    const Vector3 center{circle.center.x, position.y, circle.center.z}, offset = position - center;
    const float gap = std::abs(offset.length() - circle.radius);
    if (gap < s_hitThreshold)
        place(0, center + offset.normalized() * circle.radius, -offset.normalized());
    else if (gap > s_UnhitThreshold && !m_visibleEffectList.empty())
        CacheDynamicEffect(0);
}

void DynamicRegionEffect::HitAtPolygon(const PolygonData& polygon, Vector3 position) {
    // Corners take the player's height, so distances are measured flat, and the index wraps round
    // to close the last edge.
    const auto corner = [&](std::size_t i) {
        const Vector3 vertex = polygon.vertices[i % polygon.vertices.size()];
        return Vector3{vertex.x, position.y, vertex.z};
    };
    std::size_t placed = 0;
    for (std::size_t i = 0; i < polygon.vertices.size(); ++i) {
        const Vector3 start = corner(i), end = corner(i + 1), edge = end - start;
        // Both products are positive only if the foot lies strictly between the two ends. This
        // also skips an edge of no length, which would divide by zero below. For an edge from x 0
        // to x 10 and a player at x 4, z 1 they are 40 and 60, and the foot is at 40 / 100 of the
        // edge, x 4.
        if (!(dot(edge, position - start) > 0 && dot(edge, end - position) > 0)) continue;
        const Vector3 foot = start + edge * (dot(edge, position - start) / edge.lengthSquared());
        if (distanceBetween(foot, position) < s_hitThreshold) place(placed++, foot, position - foot);
    }
    keepCells(placed);
}

// ---- Cells

void DynamicRegionEffect::place(std::size_t index, Vector3 foot, Vector3 normal) {
    // Callers count up from 0, so the index is at most the size and one new cell is enough.
    if (index == m_visibleEffectList.size()) m_visibleEffectList.push_back(RequestDynamicEffect());
    m_visibleEffectList[index].SetPositionAndNormal(foot + Vector3::up() * s_heightOffset, normal);
}

DynamicRegionEffect::Cell DynamicRegionEffect::RequestDynamicEffect() {
    cacheBelow(root());
    Cell cell;
    if (cacheEffectList.empty()) {
        const Ref<Mesh> mesh = make<Mesh>();
        MeshRenderer& renderer = addPiece("dynamic_effect", *mesh);
        cell = {renderer.sceneNode(), &renderer, mesh};
    } else {
        cell = std::move(cacheEffectList.front());
        cacheEffectList.erase(cacheEffectList.begin());
        cell.gameObj->transform()->SetParent(transform(), false);
    }
    // A cached cell may come from another effect, so material and scale are set anew. The material
    // goes first, because SetScale writes the visible radius into it.
    cell.SetMaterial(*m_material);
    cell.SetScale(m_singleEffectScale);
    return cell;
}

void DynamicRegionEffect::CacheDynamicEffect(std::size_t index) {
    cacheEffectList.push_back(m_visibleEffectList[index]);
    m_visibleEffectList.erase(m_visibleEffectList.begin() + std::ptrdiff_t(index));
    cacheEffectList.back().gameObj->transform()->SetParent(cacheBelow(root()), false);
}

// Takes from the end, so the cells just placed at the lower indices stay.
void DynamicRegionEffect::keepCells(std::size_t count) {
    while (m_visibleEffectList.size() > count) CacheDynamicEffect(m_visibleEffectList.size() - 1);
}

} // namespace MapEditor
