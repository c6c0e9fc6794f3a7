#pragma once

#include "engine/graphics/ShaderGlobals.h"

namespace OmbraEngine {

class Material;
class RenderTexture;

// What a program for the graphics device declares of itself. All are supported.
class Shader final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static constexpr int opaqueQueue = 2000, transparentQueue = 3000;

    // The youngest of that name in memory, else the built-in one (BuiltInAssets), else null.
    static Shader* Find(std::string_view name);
    static ShaderGlobals& globals(); // of the running engine
    static int PropertyToID(std::string_view name) { return PropertyId(name).number; }

    struct Tag {
        static std::span<const Field> fields();
        std::string name, value;
    };

    ShaderValues properties; // all that it declares, with their defaults
    std::vector<Tag> tags;
    int renderQueue = opaqueQueue;
    int passCount = 1;
    int maximumLOD = -1;

    // Draws one pass of a Blit. No destination is the screen. A shader without this copies.
    std::function<void(const Material& material, int pass, Texture* source, RenderTexture* destination)> draw;

    Shader();
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = default;
    ~Shader() override;
};

} // namespace OmbraEngine
