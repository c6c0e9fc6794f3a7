#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Texture2D.h"

// Helpers for the faces of cube maps. Capturing one is left to the authoring tools: here that does nothing.
class RenderCubemap final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    int faceSize = 512, fileIndex = 0;

    static void CreateCubemap(OmbraEngine::Vector3 /*position*/, int /*faceSize*/, int /*mode*/,
                              bool /*turn180*/) {}
    void CreateTtypeCubemap(bool /*turn180*/) const {}

    // Repeats a row or a column outwards, until there are `expand` of them.
    enum class Direction { left, down, right, up };
    static void ExpandEdge(OmbraEngine::Texture2D& texture, int posX, int posY, int width, int expand,
                           Direction direction);

    using Colors = std::vector<OmbraEngine::Color>;
    static Colors FlipTextures(const Colors& colors, int width, int height, bool vertical, bool horizontal);

    static void SavePNG(const OmbraEngine::Texture2D& texture, const std::string& path);
};
