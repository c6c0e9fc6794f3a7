/*
 * Tells whether a node is at clear water, passes its renderers to the clear-water command buffer,
 * and finds the surface height for the shaders. Where water lies in x and z comes from AutoMove;
 * its height comes from rays cast downwards. The height last sent stays in the engine's
 * WaterSurface part, so the shader value is set again only when it changes.
 */
#include "environment/water/KZClearWaterUtility.h"

#include "effects/FxOne.h"
#include "engine/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "environment/water/CommandBuffer_ClearWater.h"
#include "native/AutoMove.h"

using namespace OmbraEngine;

namespace {

struct WaterSurface {
    float waterHeight = 0; // as the shaders were last told
};

} // namespace

bool KZClearWaterUtility::InClearWater(const SceneNode& go) {
    const Vector3 position = go.transform()->position();
    return AutoMove::exp_InExtendedWater(position.x, position.z);
}

bool KZClearWaterUtility::CanEnterClearWater(const SceneNode& go, const SceneNode& host) {
    const Vector3 position = go.transform()->position(), away = position - host.transform()->position();
    const Camera* camera = Camera::main();
    // Height has its own, stricter limit: a node 3 across from the host and 6 above it is refused,
    // though it is only 6.7 away. Without a main camera the answer is no.
    return InClearWater(go) && std::abs(away.y) <= 5 && away.length() <= 20 && camera &&
           camera->WorldToViewportPoint(position).z >= 0;
}

void KZClearWaterUtility::RendererEnterOrExit(const SceneNode& go, bool isEnter, bool recursive) {
    for (Renderer* renderer :
         recursive ? go.GetComponentsInChildren<Renderer>(true) : go.GetComponents<Renderer>()) {
        const SceneNode& node = *renderer->sceneNode();
        if (node.GetComponentInParent<FxOne>(true)) continue;
        // An inactive node exits even when entering was asked for.
        if (isEnter && node.activeInHierarchy())
            CommandBuffer_ClearWater::RendererEnter(*renderer);
        else
            CommandBuffer_ClearWater::RendererExit(*renderer);
    }
}

void KZClearWaterUtility::CalcClearWaterHeight(const SceneNode& go, int tryCount, int xzOffset,
                                               float yDistance, float rayCastMaxDistance,
                                               int rayCastLayerMask) {
    static constexpr Vector3 directions[]{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1},  {0, 0, -1},
                                          {1, 0, 1}, {1, 0, -1}, {-1, 0, 1}, {-1, 0, -1}};
    const Vector3 above = go.transform()->position() + Vector3{0, yDistance, 0};
    // Clamped to 0 to 8, straight directions before diagonals. Diagonals aren't normalised, so
    // step 3 along one lies 3 away in both x and z.
    for (const Vector3 direction :
         std::span(directions).first(std::clamp<int>(tryCount, 0, std::size(directions))))
        for (int step = 0; step < xzOffset; ++step) {
            const Vector3 from = above + direction * static_cast<float>(step);
            if (!AutoMove::exp_InWater(from.x, from.z)) continue;
            const auto hit =
                enginePart<Physics>().Raycast({from, -Vector3::up()}, rayCastMaxDistance, rayCastLayerMask);
            if (!hit) continue;
            if (std::exchange(enginePart<WaterSurface>().waterHeight, hit->point.y) != hit->point.y)
                Shader::globals().SetFloat("QX_WATER_HEIGHT", hit->point.y);
            // Ends this direction only; the next one still casts and may replace the height.
            break;
        }
}
