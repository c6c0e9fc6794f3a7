/*
 * Joins a shader with a material's own values: what is set here is stored under property ids, and
 * what isn't is read from the shader's defaults. Questions about passes, tags and declared
 * properties go to the shader, and each has an answer for a material without one. The main colour
 * and texture are shorthands for two fixed ids.
 */
#include "engine/graphics/Material.h"

#include "util/object/Field.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo Material::Type{describe<Material, EngineObject>("OmbraEngine.Material")};

std::span<const Field> Material::fields() {
    static constexpr Field all[]{
        // The shader can come as a reference, or by the name in the next field, which
        // useShaderNamed looks up.
        stored<&Material::shader>("shader"),
        stored<&Material::useShaderNamed>("shaderName"), // for a built-in one, which lies in no bundle
        stored<&Material::loadProperties>("properties"),
        stored<&Material::loadKeywords>("shaderKeywords"),
        stored<&Material::m_renderQueue>("renderQueue"),
    };
    return all;
}

namespace {

const PropertyId mainColor("_Color"), mainTextureId("_MainTex");

// Hands the material back so that the check fits inside a call, and names the caller's parameter
// when it throws.
const Material& alive(const Material& material, std::string_view parameter) {
    return material.destroyed() ? throw ArgumentNullException(parameter) : material;
}

} // namespace

Material::Material(Shader* shader) : shader(shader) {
    if (this->shader) setName(shader->name());
}

void Material::useShaderNamed(std::string_view name) {
    Shader* found = Shader::Find(name);
    // An unknown name throws before the assignment, so the former shader stays. The message shows
    // at most 80 characters of the name.
    shader = found ? found : throw ArgumentException(fmt::format("there is no shader \"{:.80}\"", name));
}

Color Material::color() const { return GetColor(mainColor); }
void Material::setColor(Color color) { SetColor(mainColor, color); }
Texture* Material::mainTexture() const { return GetTexture(mainTextureId); }
void Material::setMainTexture(Texture* texture) { SetTexture(mainTextureId, texture); }
Vector2 Material::mainTextureOffset() const { return GetTextureOffset(mainTextureId); }
void Material::setMainTextureOffset(Vector2 offset) { SetTextureOffset(mainTextureId, offset); }
Vector2 Material::mainTextureScale() const { return GetTextureScale(mainTextureId); }
void Material::setMainTextureScale(Vector2 scale) { SetTextureScale(mainTextureId, scale); }

int Material::renderQueue() const {
    // A queue of -1 gives way to the shader's. Without a shader the -1 itself is returned.
    return m_renderQueue == -1 && shader ? shader->renderQueue : m_renderQueue;
}

// Only the shader's declaration counts: a value that was set here but isn't declared there gives
// false.
bool Material::HasProperty(PropertyId id) const { return shader && shader->properties.has(id); }
// With 0 passes SetPass refuses every number, so a material without a shader has none to select.
int Material::passCount() const { return shader ? shader->passCount : 0; }

std::optional<std::string> Material::GetTag(std::string_view name,
                                            std::optional<std::string> otherwise) const {
    if (!shader) return otherwise;
    const auto found = std::ranges::find(shader->tags, name, &Shader::Tag::name);
    // The first tag of that name wins if there are several.
    return found == shader->tags.end() ? otherwise : found->value;
}

void Material::CopyPropertiesFromMaterial(const Material& other) { takeOver(alive(other, "other")); }

void Material::Lerp(const Material& from, const Material& to, float t) {
    // Both are checked before blend() runs, so a destroyed one leaves this material's values as
    // they were.
    blend(alive(from, "from"), alive(to, "to"), t);
}

// ShaderValues asks here for what to read when a value isn't set. It is asked anew, so a change of
// shader changes the defaults at once.
const ShaderValues* Material::defaults() const { return shader ? &shader->properties : nullptr; }

void Material::die() {
    EngineObject::die();
    Clear(); // a shell keeps no texture in use
    shader = nullptr;
}

} // namespace OmbraEngine
