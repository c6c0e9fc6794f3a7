#pragma once

#include "engine/graphics/Shader.h"

namespace OmbraEngine {

// Variants of shaders that are to be prepared together.
class ShaderVariantCollection final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct Variant {
        static std::span<const Field> fields();
        Ref<Shader> shader;
        std::vector<std::string> keywords;
    };

    int shaderCount() const; // each once
    int variantCount() const { return static_cast<int>(variants.size()); }
    void WarmUp() { isWarmedUp = true; }

    std::vector<Variant> variants;
    bool isWarmedUp = false;
};

} // namespace OmbraEngine
