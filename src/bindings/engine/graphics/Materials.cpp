/*
 * Builds the Lua table for materials. Nearly everything is bound straight to members of Material;
 * GetTag alone goes through a function here, which drops an argument. PropertyName.h must be
 * included before the table is built, because its LuaValue specialisation is what reads a
 * PropertyId from the name in a script.
 */
#include "bindings/engine/graphics/PropertyName.h"
#include "engine/graphics/Material.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// No shader here has a fallback to search.
std::optional<std::string> GetTag(const Material& material, std::string_view tag, bool /*searchFallbacks*/,
                                  std::optional<std::string> otherwise) {
    // The ignored flag still holds its place among the arguments: a call with a tag, true and a
    // default passes on the tag and the default. The default is an optional, so it may be absent,
    // and it is moved since this function owns its copy.
    return material.GetTag(tag, std::move(otherwise));
}

} // namespace

// Each template argument must name exactly one function. If a bound member of Material gains an
// overload, its address becomes ambiguous here, and it needs a cast or a wrapper like GetTag. A
// script creates a material from a Shader.
ClassTable material() {
    return EngineClass<Material>()
        .property<&Material::color, &Material::setColor>("color")
        .property<&Material::mainTexture, &Material::setMainTexture>("mainTexture")
        .property<&Material::mainTextureOffset, &Material::setMainTextureOffset>("mainTextureOffset")
        .property<&Material::mainTextureScale, &Material::setMainTextureScale>("mainTextureScale")
        .property<&Material::passCount>("passCount")
        .property<&Material::renderQueue, &Material::setRenderQueue>("renderQueue")
        .field<&Material::shader>("shader")
        .property<&Material::shaderKeywords, &Material::setShaderKeywords>("shaderKeywords")
        .method<&Material::CopyPropertiesFromMaterial>("CopyPropertiesFromMaterial")
        .method<&Material::DisableKeyword>("DisableKeyword")
        .method<&Material::EnableKeyword>("EnableKeyword")
        .method<&Material::IsKeywordEnabled>("IsKeywordEnabled")
        .method<&Material::HasProperty>("HasProperty")
        .method<&GetTag>("GetTag")
        .method<&Material::Lerp>("Lerp")
        .method<&Material::SetPass>("SetPass")
        .method<&Material::SetBuffer>("SetBuffer")
        .method<&Material::GetFloat>("GetFloat")
        .method<&Material::SetFloat>("SetFloat")
        .method<&Material::GetInt>("GetInt")
        .method<&Material::SetInt>("SetInt")
        .method<&Material::GetColor>("GetColor")
        .method<&Material::SetColor>("SetColor")
        .method<&Material::GetVector>("GetVector")
        .method<&Material::SetVector>("SetVector")
        .method<&Material::GetMatrix>("GetMatrix")
        .method<&Material::SetMatrix>("SetMatrix")
        .method<&Material::GetTexture>("GetTexture")
        .method<&Material::SetTexture>("SetTexture")
        .method<&Material::GetTextureOffset>("GetTextureOffset")
        .method<&Material::SetTextureOffset>("SetTextureOffset")
        .method<&Material::GetTextureScale>("GetTextureScale")
        .method<&Material::SetTextureScale>("SetTextureScale")
        .constructor<Shader*>();
}

} // namespace Bindings
