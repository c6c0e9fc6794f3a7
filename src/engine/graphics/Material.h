#pragma once

#include "engine/graphics/Shader.h"

namespace OmbraEngine {

// A shader with values for its properties, and keywords. It keeps every value that is set, also across a
// change of the shader; the others read as the shader's defaults.
class Material final : public EngineObject, public ShaderValues, public ShaderKeywords {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Material() = default;
    explicit Material(Shader* shader); // named after it

    Color color() const; // "_Color"
    void setColor(Color color);
    Texture* mainTexture() const; // "_MainTex"
    void setMainTexture(Texture* texture);
    Vector2 mainTextureOffset() const;
    void setMainTextureOffset(Vector2 offset);
    Vector2 mainTextureScale() const;
    void setMainTextureScale(Vector2 scale);

    int renderQueue() const;
    void setRenderQueue(int queue) { m_renderQueue = queue; } // -1: the shader's

    // What the shader declares.
    bool HasProperty(PropertyId id) const;
    int passCount() const;
    bool SetPass(int pass) const { return pass >= 0 && pass < passCount(); }
    std::optional<std::string> GetTag(std::string_view name, std::optional<std::string> otherwise = {}) const;

    // Both change values only, and leave shader, keywords and queue alone.
    void CopyPropertiesFromMaterial(const Material& other);
    void Lerp(const Material& from, const Material& to, float t);

    Ref<Shader> shader;

protected:
    const ShaderValues* defaults() const override;
    void die() override;

private:
    void useShaderNamed(std::string_view name);
    void loadProperties(const ShaderValues& values) { takeOver(values); }
    void loadKeywords(std::vector<std::string> keywords) { setShaderKeywords(std::move(keywords)); }

    int m_renderQueue = -1;
};

} // namespace OmbraEngine
