/*
 * Copies what the native debug GUI has produced into engine objects: the font atlas into a
 * texture, and the draw lists of a frame into meshes. ImDrawData::Fill matches the number of
 * meshes to the number of lists, takes a missing mesh from the pool or makes one, and has it
 * refilled from the list with the same index.
 */
#include "ui/debug/ImGuiBridge.h"

#include "engine/Log.h"

#include <bit>

using namespace OmbraEngine;
using namespace OrvelMobile;

namespace ImGuiBridge {

namespace {

// The mesh keeps the room that its lists have.
void fillFromList(Mesh& mesh, int list) {
    const void *commands = nullptr, *indices = nullptr, *vertices = nullptr;
    int commandCount = 0, indexCount = 0, vertexCount = 0;
    imgui_GetDrawData_CmdListsData(list, commands, commandCount, indices, indexCount, vertices, vertexCount);

    // Static, so that its capacity outlives the call; the contents do not, as it is cleared first.
    static std::vector<Vector3> positions;
    positions.clear(), mesh.uv.clear(), mesh.colors.clear();
    for (int i = 0; i < vertexCount; ++i) {
        ImDrawVert vertex;
        imgui_GetDrawVtx_FromVector(vertices, i, vertex);
        positions.push_back(toEngine(vertex.pos).withZ(0));
        mesh.uv.push_back(toEngine(vertex.uv));
        mesh.colors.push_back(std::bit_cast<Color32>(vertex.col).toColor());
    }
    mesh.refillVertices(positions);
    mesh.RecalculateBounds();

    // Sized before the commands are read, because they write into it by vertex index. A vertex
    // that no command uses keeps zeros.
    mesh.secondCoordinates.assign(positions.size(), {});
    mesh.setSubMeshCount(1);
    std::vector<int>& triangles = mesh.subMeshes.front();
    triangles.clear();
    for (int i = 0; i < commandCount; ++i) {
        ImDrawCmd command;
        imgui_GetDrawCmd_FromVector(commands, i, command);
        // The indices of all commands follow one another, so the number of triangles entries so
        // far is the next position to read. With commands of 6 and 3 indices, the second one reads
        // positions 6 to 8. A vertex that two commands share ends up with the rectangle of the
        // later one.
        for (std::uint32_t left = command.elemCount, vertex = 0; left > 0; --left) {
            imgui_GetDrawIdx_FromVector(indices, static_cast<int>(triangles.size()), vertex);
            triangles.push_back(static_cast<int>(vertex));
            mesh.secondCoordinates.at(vertex) = toEngine(command.clipRect);
        }
    }
}

Ref<Mesh> spareMesh(ImDrawData::Meshes& pool) {
    Ref<Mesh> mesh;
    // The step of the loop also removes the mesh that was just taken, so it cannot be handed out
    // twice. Null entries are dropped on the way.
    for (; !mesh && !pool.empty(); pool.pop_back()) mesh = pool.back();
    if (!mesh) mesh = make<Mesh>();
    mesh->MarkDynamic();
    return mesh;
}

} // namespace

void ImFontAtlas::Fill(Texture2D& texture) const {
    unsigned char* pixels = nullptr;
    int width = 0, height = 0, bytesPerPixel = 0;
    if (!imgui_GetTexDataAsRGBA32(p, pixels, width, height, bytesPerPixel)) return; // the log says why
    if (!texture.isReadable() || !texture.Resize(width, height)) return Log::error("cannot resize texture.");
    texture.SetPixels32({reinterpret_cast<const Color32*>(pixels), static_cast<std::size_t>(width * height)});
    texture.Apply();
}

void ImDrawData::Fill(Meshes& meshes, Meshes& pool) {
    ImDrawList** lists = nullptr;
    int count = 0, indexCount = 0, vertexCount = 0;
    if (imgui_GetDrawData(lists, count, indexCount, vertexCount) != 0) return;
    for (; std::ssize(meshes) > count; meshes.pop_back()) pool.push_back(meshes.back());
    // Growing adds null entries, which the loop below replaces: with 3 meshes and a count of 5,
    // the last two come from spareMesh.
    meshes.resize(static_cast<std::size_t>(count));
    for (int list = 0; Ref<Mesh> & mesh : meshes) {
        if (!mesh) mesh = spareMesh(pool);
        fillFromList(*mesh, list++);
    }
}

} // namespace ImGuiBridge
