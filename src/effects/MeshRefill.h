#pragma once

#include "engine/graphics/Mesh.h"

// Gives a mesh another shape in the room that it has, so that doing it in every frame allocates nothing.
inline void refill(OmbraEngine::Mesh& mesh, std::span<const OmbraEngine::Vector3> vertices,
                   std::span<const OmbraEngine::Vector2> uv, std::span<const int> triangles) {
    const auto refillList = [](auto& list, auto with) {
        list.clear(); // unlike assign, insert grows it with room to spare
        list.insert(list.end(), with.begin(), with.end());
    };
    mesh.refillVertices(vertices);
    refillList(mesh.uv, uv);
    mesh.subMeshes.resize(1);
    refillList(mesh.subMeshes.front(), triangles);
}
