/*
 * Builds the square of one cell, places it and feeds its material. Mesh and renderer must be alive
 * for SetScale, and SetMaterial should come before it, as the visible radius is kept in the
 * material.
 */
#include "environment/regions/SingleDynamicRegionEffect.h"

#include "engine/Engine.h"

using namespace OmbraEngine;

namespace MapEditor {

void SingleDynamicRegionEffect::SetMaterial(const Material& original) {
    meshRenderer->setSharedMaterial(make<Material>(original).get());
}

void SingleDynamicRegionEffect::SetScale(float scale) {
    const float half = scale / 2;
    // The texture coordinates equal the corners, so a larger cell shows more of the pattern
    // instead of stretching it. Scale 5 gives -2.5 to 2.5.
    mesh->uv = {{-half, -half}, {half, -half}, {half, half}, {-half, half}};
    std::vector<Vector3> corners;
    for (const Vector2 corner : mesh->uv) corners.push_back(corner.withZ());
    mesh->setVertices(std::move(corners));
    mesh->setTriangles({0, 1, 3, 1, 2, 3});

    Material* material = meshRenderer->sharedMaterial();
    if (isNull(material)) return;
    // Zero would divide by zero below. With scale 5, a length of 2 and a hexagon radius of 0.5 the
    // result is 10 / 2 = 5.
    const float hexagon = material->GetFloat("_HexagonOuterRadius");
    material->SetFloat("_VisibleRadius",
                       hexagon == 0 ? 0 : scale * material->GetFloat("_UVLength") / (4 * hexagon));
}

void SingleDynamicRegionEffect::SetPositionAndNormal(Vector3 position, Vector3 normal) {
    gameObj->transform()->setPosition(position);
    if (normal.length() > shortestDirection) gameObj->transform()->setForward(normal);
    // Written at each placement, so the time moves on for as long as hits keep placing the cell.
    if (Material* material = meshRenderer->sharedMaterial(); !isNull(material))
        material->SetFloat("_VisibleCellActiveTime", float(Engine::current().time.time));
}

} // namespace MapEditor
