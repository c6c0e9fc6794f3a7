#pragma once

#include "engine/SceneNode.h"

// What scripts need to lead characters through clear water. Where there is any, the current map says.
namespace KZClearWaterUtility {

using OmbraEngine::SceneNode;

bool InClearWater(const SceneNode& go); // or in its surroundings
bool CanEnterClearWater(const SceneNode& go,
                        const SceneNode& host); // also near the host, and not behind the camera

// Effects stay out, and so does what is inactive.
void RendererEnterOrExit(const SceneNode& go, bool isEnter, bool recursive);

// Looks for the surface around a node, so many units far in up to eight directions, with rays that start
// `yDistance` above it. The last direction that finds it gives the shaders their "QX_WATER_HEIGHT".
void CalcClearWaterHeight(const SceneNode& go, int tryCount, int xzOffset, float yDistance,
                          float rayCastMaxDistance, int rayCastLayerMask);

} // namespace KZClearWaterUtility
