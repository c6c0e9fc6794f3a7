/*
 * Fits a flat mesh to the ground below and above it, and decides when that has to be done again.
 * In LateUpdate noticeChanges compares the transform with remembered values and sets needUpdate;
 * UpdateMesh then finds a height for each vertex, from rays or from the height map, and smooths
 * those without ground. The request is dropped once a fit succeeds. A lastUpdateFrame of -1 stands
 * for "not fitted yet", and the first success reveals the renderer.
 */
#include "effects/meshes/SimpleDecal.h"

#include "effects/FxOne.h"
#include "effects/Terrain.h"
#include "engine/rendering/MeshFilter.h"
#include "host/StopGameCleaner.h"
#include "native/AutoMove.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo SimpleDecal::Type{describe<SimpleDecal, ScriptBehaviour>("SimpleDecal")};
bool SimpleDecal::getHeightFromHeightmap = false;

namespace {

// Initializing this constant is what registers the callback, which puts the static switch back to
// false.
const bool decalSwitchIsRegistered =
    StopGameCleaner::Register([] { SimpleDecal::getHeightFromHeightmap = false; });

struct DecalHeight {
    float height;
    bool isOnGround;
};

// Where the ray finds nothing, the decal's own plane counts as the ground.
DecalHeight GetHeight(Vector3 onPlane, SimpleDecal::Band band) {
    // The lower limit is negative. With a band from -5 to 1 the ray starts 1 above the plane and
    // is 6 long. Both outcomes count as ground, so smooth leaves these vertices alone.
    const auto hit = castOntoTerrain(onPlane + Vector3::up() * band.upper, band.upper - band.lower);
    return {hit ? hit->point.y : onPlane.y, true};
}

// A height of 0 or less means that the map has none there.
DecalHeight GetHeightFromHeightmap(Vector3 onPlane, float level, SimpleDecal::Band band) {
    const float height = AutoMove::exp_GetHeightMapHeight(onPlane.x, onPlane.z);
    // The band is measured from the node's height. At level 10 with an upper limit of 1, a map
    // height of 12 is cut to 11 and marked as not on the ground, so that smooth draws it towards
    // its neighbours.
    if (height - level > band.upper) return {level + band.upper, false};
    if (height - level < band.lower) return {level + band.lower, false};
    return {height > 0 ? height : level, height > 0};
}

} // namespace

std::span<const Field> SimpleDecal::fields() {
    static constexpr Field all[]{
        stored<&SimpleDecal::verticleOffset>("verticleOffset"),
        stored<&SimpleDecal::upperLimitMin>("upperLimitMin"),
        stored<&SimpleDecal::upperLimitMax>("upperLimitMax"),
        stored<&SimpleDecal::lowerLimitMin>("lowerLimitMin"),
        stored<&SimpleDecal::lowerLimitMax>("lowerLimitMax"),
        stored<&SimpleDecal::maxScale>("maxScale"),
        stored<&SimpleDecal::distanceThreshold>("distanceThreshold"),
        stored<&SimpleDecal::scaleThreshold>("scaleThreshold"),
        stored<&SimpleDecal::angleThreshold>("angleThreshold"),
        stored<&SimpleDecal::updateInverval>("updateInverval"),
        stored<&SimpleDecal::debug>("debug"),
        stored<&SimpleDecal::leftIDs>("leftIDs"),
        stored<&SimpleDecal::rightIDs>("rightIDs"),
    };
    return all;
}

SimpleDecal::Band SimpleDecal::GetMinMaxLimtByScale(float scale) const {
    // With a maxScale of 50, a scale of 25.5 lies halfway: the default limits then give a band
    // from -12.5 to 5.5.
    const float grown = (scale - 1) / (maxScale - 1);
    return {-lerp(lowerLimitMin, lowerLimitMax, grown), lerp(upperLimitMin, upperLimitMax, grown)};
}

SimpleDecal::Band SimpleDecal::GetCurrentMinMaxLimit() const {
    const Vector3 scale = transform()->lossyScale();
    return GetMinMaxLimtByScale(std::max({scale.x, scale.y, scale.z}));
}

// ---- When

void SimpleDecal::OnEnable() {
    hideUntilFit();
    needUpdate = true;
    lastLossyScale = Vector3::one();
}

// One that is only taken off, and lies where it lay, needs no new fit and stays hidden, also if one was due.
void SimpleDecal::onParentChanged() {
    const Renderer* renderer = sceneNode()->GetComponent<Renderer>();
    if (!isFitted() || !renderer || renderer->enabled()) return;
    hideUntilFit();
    // Measured from where it was last seen, an unchanged place asks for no fit. The renderer is
    // enabled again but stays hidden until a real change brings one.
    lastPosition = m_seenAt;
    needUpdate = false;
}

void SimpleDecal::hideUntilFit() {
    if (Renderer* renderer = sceneNode()->GetComponent<Renderer>()) {
        renderer->setEnabled(!FxOne::hides(*sceneNode()));
        renderer->hide();
    }
    // This also lets the next fit pass the frame interval: in frame 100 the difference is 101.
    lastUpdateFrame = -1;
}

void SimpleDecal::noticeChanges() {
    const Vector3 position = transform()->position(), forward = transform()->forward(),
                  scale = transform()->lossyScale();
    // Remembers the place for the next look and tells whether it is the same as at the last one.
    const bool stands = position == std::exchange(m_seenAt, position);
    // Small moves are let pass while it is under way. Once it stands, any difference in height
    // from the last fit counts: with a threshold of 0.5, coming to rest 0.1 higher still calls for
    // a fit.
    needUpdate |= distanceBetween(position, lastPosition) > distanceThreshold ||
                  (isFitted() && stands && position.y != lastPosition.y);
    // The old direction stays until the threshold is passed, so slow turns add up: twice 3 degrees
    // exceed 5.
    if (angleBetween(forward, lastForward) > angleThreshold) {
        lastForward = forward;
        needUpdate = true;
    }
    // The axes are added up: growing from 1 to 1.2 on all three gives 0.6. Comparing first keeps
    // an axis that stays at 0 from dividing 0 by 0.
    const Vector3 change = eachAxis(scale, lastLossyScale, [](float now, float last) {
        return now == last ? 0 : std::abs(now / last - 1);
    });
    if (change.x + change.y + change.z > scaleThreshold) {
        lastLossyScale = scale;
        needUpdate = true;
    }
}

void SimpleDecal::LateUpdate() {
    if (transform()->hasChanged()) noticeChanges();
    const int frame = Engine::current().time.frameCount;
    // After a fit in frame 10, an interval of 2 allows the next in frame 13. If UpdateMesh fails,
    // needUpdate stays set and it is tried again in the next frame.
    if (!needUpdate || frame - lastUpdateFrame <= updateInverval || !UpdateMesh()) return;
    needUpdate = false;
    Renderer* renderer = sceneNode()->GetComponent<Renderer>();
    // Has to come before lastUpdateFrame is set, because isFitted reads that.
    if (renderer && !isFitted()) renderer->reveal();
    lastUpdateFrame = frame;
}

// ---- How

bool SimpleDecal::UpdateMesh() {
    lastForward = transform()->forward();
    MeshFilter* filter = sceneNode()->GetComponent<MeshFilter>();
    const Vector3 position = transform()->position(), scale = transform()->lossyScale();
    if (!filter || !filter->sharedMesh || !isFinite(position) || !isFinite(scale)) return false;
    lastPosition = position;
    // The vertices are read from the mesh once. Fits change only their y, so each starts from the
    // same x and z.
    if (!m_fit.mesh) {
        m_fit.mesh = filter->mesh();
        m_fit.mesh->MarkDynamic();
        m_fit.vertices = m_fit.mesh->vertices();
        m_fit.isOnGround.resize(m_fit.vertices.size());
    }

    const Band band = GetCurrentMinMaxLimit();
    const Matrix4x4 toWorld = transform()->localToWorldMatrix(), toLocal = toWorld.inverse();
    // The offset is a world length but is added in local space: 0.2 at a scale of 2 becomes 0.1.
    const float lift = verticleOffset / (scale.y == 0 ? 1 : scale.y);
    for (std::size_t i = 0; i < m_fit.vertices.size(); ++i) {
        Vector3& vertex = m_fit.vertices[i];
        // The height of the last fit is ignored; the search starts from the node's plane.
        const Vector3 onPlane = toWorld.MultiplyPoint3x4({vertex.x, 0, vertex.z});
        const auto [height, isOnGround] = getHeightFromHeightmap
                                              ? GetHeightFromHeightmap(onPlane, position.y, band)
                                              : GetHeight(onPlane, band);
        vertex.y = toLocal.MultiplyPoint3x4({onPlane.x, height, onPlane.z}).y + lift;
        m_fit.isOnGround[i] = isOnGround;
    }
    smooth();
    m_fit.mesh->refillVertices(m_fit.vertices);
    filter->sharedMesh = m_fit.mesh;
    return true;
}

// Takes the mean of a vertex and those neighbours that found ground: 1 between 4 and 4 becomes 3.
// The marks do not change here, so a smoothed vertex never serves as a neighbour and the order
// makes no difference.
void SimpleDecal::smooth() {
    std::vector<Vector3>& vertices = m_fit.vertices;
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        if (m_fit.isOnGround[i]) continue;
        float sum = vertices[i].y, count = 1;
        for (const std::vector<int>* side : {&leftIDs, &rightIDs}) {
            // A negative index turns into a huge unsigned one, so the one comparison below rejects
            // it together with indices past the end.
            const auto neighbour = static_cast<std::size_t>(i < side->size() ? (*side)[i] : -1);
            if (neighbour >= vertices.size() || !m_fit.isOnGround[neighbour]) continue;
            sum += vertices[neighbour].y;
            ++count;
        }
        vertices[i].y = sum / count;
    }
}
