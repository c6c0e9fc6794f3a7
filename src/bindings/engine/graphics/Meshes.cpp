/*
 * Builds the Lua tables for meshes and bone weights. Vertices, triangles and other data with a
 * setter are bound as properties, the remaining arrays as fields. The four NoAlloc functions take
 * a RawList in place of a plain array and store its elements in the same mesh data.
 */
#include "engine/graphics/Mesh.h"
#include "host/lua/Class.h"
#include "host/lua/RawList.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// Goes through the same setter as the vertices property, so both ways of assigning have the same
// effect on the mesh. The list is a by-value parameter, so its elements can be moved out.
void SetVerticesNoAlloc(Mesh& mesh, RawList<Vector3> list) { mesh.setVertices(std::move(list.elements)); }
// uv is a plain field with no setter, so it is assigned directly.
void SetUVsNoAlloc(Mesh& mesh, RawList<Vector2> list) { mesh.uv = std::move(list.elements); }
void SetTrianglesNoAlloc(Mesh& mesh, RawList<int> list) { mesh.setTriangles(std::move(list.elements)); }
// Colours arrive as Vector4 and must be converted one by one, so the elements can't be moved over
// whole.
void SetColorsNoAlloc(Mesh& mesh, RawList<Vector4> list) {
    // Without this, a second call with 4 colours would leave 8. An empty list leaves the mesh with
    // no colours.
    mesh.colors.clear();
    // bit_cast keeps the bytes as they are, with no scaling or clamping. It compiles only while
    // both types have the same size and are trivially copyable.
    for (const Vector4 color : list.elements) mesh.colors.push_back(std::bit_cast<Color>(color));
}

} // namespace

ClassTable mesh() {
    return EngineClass<Mesh>()
        .field<&Mesh::indexFormat>("indexFormat")
        .property<&Mesh::vertexBufferCount>("vertexBufferCount")
        .readOnlyField<&Mesh::blendShapeCount>("blendShapeCount")
        .readOnlyField<&Mesh::isReadable>("isReadable")
        .property<&Mesh::vertexCount>("vertexCount")
        .property<&Mesh::subMeshCount, &Mesh::setSubMeshCount>("subMeshCount")
        .property<&Mesh::bounds, &Mesh::setBounds>("bounds")
        .property<&Mesh::vertices, &Mesh::setVertices>("vertices")
        .field<&Mesh::normals>("normals")
        .field<&Mesh::tangents>("tangents")
        .field<&Mesh::uv>("uv")
        .property<&Mesh::uv2, &Mesh::setUv2>("uv2")
        .field<&Mesh::uv3>("uv3")
        .field<&Mesh::uv4>("uv4")
        .field<&Mesh::colors>("colors")
        .field<&Mesh::boneWeights>("boneWeights")
        .field<&Mesh::bindposes>("bindposes")
        .property<&Mesh::colors32, &Mesh::setColors32>("colors32")
        .property<&Mesh::triangles, &Mesh::setTriangles>("triangles")
        .method<&Mesh::MarkDynamic>("MarkDynamic")
        .method<&Mesh::RecalculateBounds>("RecalculateBounds")
        .method<&Mesh::RecalculateNormals>("RecalculateNormals")
        .method<&Mesh::RecalculateTangents>("RecalculateTangents")
        .method<&SetVerticesNoAlloc>("SetVerticesNoAlloc")
        .method<&SetUVsNoAlloc>("SetUVsNoAlloc")
        .method<&SetTrianglesNoAlloc>("SetTrianglesNoAlloc")
        .method<&SetColorsNoAlloc>("SetColorsNoAlloc")
        .constructor();
}

// Index and weight belong together by their number: weight0 goes with boneIndex0. Nothing here
// checks the sum of the weights.
ClassTable boneWeight() {
    return Class<BoneWeight>()
        .reflectOnly()
        .constructor()
        .field<&BoneWeight::boneIndex0>("boneIndex0")
        .field<&BoneWeight::boneIndex1>("boneIndex1")
        .field<&BoneWeight::boneIndex2>("boneIndex2")
        .field<&BoneWeight::boneIndex3>("boneIndex3")
        .field<&BoneWeight::weight0>("weight0")
        .field<&BoneWeight::weight1>("weight1")
        .field<&BoneWeight::weight2>("weight2")
        .field<&BoneWeight::weight3>("weight3");
}

} // namespace Bindings
