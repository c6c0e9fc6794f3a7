/*
 * Builds a closed band with two vertices for each point, a lower and an upper one, and two
 * triangles from each point to the next.
 */
#include "environment/map/KZFenceingMesh.h"

#include "engine/rendering/MeshFilter.h"
#include "host/scene/KZOmbraHelper.h"

using namespace OmbraEngine;

void KZFenceingMesh::CreateMesh(SceneNode& node, std::span<const Vector3> points) {
    if (points.size() < 2) return;
    MeshFilter* filter = node.GetComponent<MeshFilter>();
    if (!filter) throw NullReferenceException("a fence needs a MeshFilter");
    Mesh& mesh = *filter->mesh();
    mesh.Clear();

    std::vector<Vector3> vertices;
    std::vector<int> triangles;
    float way = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const std::size_t next = (i + 1) % points.size();
        vertices.insert(vertices.end(), {points[i] - Vector3::up(), points[i] + Vector3::up() * 2});
        // The texture runs along the way covered so far: a way of 10 gives 2, its second repeat.
        mesh.uv.insert(mesh.uv.end(), {{0.2f * way, 0}, {0.2f * way, 1}});
        const int from = static_cast<int>(2 * i), to = static_cast<int>(2 * next);
        // Even indices are at the bottom and odd ones at the top. The first point gives 0, 1, 2
        // and 1, 3, 2; the last of three leads from 4 back to 0.
        triangles.insert(triangles.end(), {from, from + 1, to, from + 1, to + 1, to});
        way += KZOmbraHelper::GetMagnitudeH(points[next] - points[i]);
    }
    mesh.setVertices(std::move(vertices));
    mesh.setTriangles(std::move(triangles));
}
