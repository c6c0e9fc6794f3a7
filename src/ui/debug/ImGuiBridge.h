#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Texture2D.h"
#include "native/debuggui/DebugGui.h"

// Turns what the native debug GUI has made into the engine's textures and meshes.
namespace ImGuiBridge {

struct ImFontAtlas {
    static ImFontAtlas FromPtr(::ImFontAtlas* atlas) { return {atlas}; }
    void Fill(OmbraEngine::Texture2D& texture) const; // it takes the atlas's size

    ::ImFontAtlas* p;
};

struct ImDrawData {
    using Meshes = std::vector<Ref<OmbraEngine::Mesh>>;

    // A mesh for each list of the rendered frame; those left over wait in the pool. The second coordinates of
    // a vertex are the rectangle that it is clipped to. Without such a frame nothing changes.
    static void Fill(Meshes& meshes, Meshes& pool);
};

inline void IO_AddInputChars(ImGuiIO* io, const std::string& text) {
    OrvelMobile::imgui_IO_AddInputChars(io, text.c_str());
}

constexpr OrvelMobile::ImVec2 toNative(OmbraEngine::Vector2 v) { return {v.x, v.y}; }
constexpr OmbraEngine::Vector2 toEngine(OrvelMobile::ImVec2 v) { return {v.x, v.y}; }
constexpr OmbraEngine::Vector4 toEngine(OrvelMobile::ImVec4 v) { return {v.x, v.y, v.z, v.w}; }

} // namespace ImGuiBridge
