/*
 * Describes the stored list of variants, each a shader with its keywords, and counts the distinct
 * shaders in it.
 */
#include "engine/graphics/ShaderVariantCollection.h"

#include "util/object/Field.h"

#include <set>

namespace OmbraEngine {

constinit TypeInfo ShaderVariantCollection::Type{
    describe<ShaderVariantCollection, EngineObject>("OmbraEngine.ShaderVariantCollection")};

std::span<const Field> ShaderVariantCollection::fields() {
    static constexpr Field all[]{stored<&ShaderVariantCollection::variants>("variants")};
    return all;
}

std::span<const Field> ShaderVariantCollection::Variant::fields() {
    static constexpr Field all[]{stored<&Variant::shader>("shader"), stored<&Variant::keywords>("keywords")};
    return all;
}

int ShaderVariantCollection::shaderCount() const {
    // A set, so that two variants of one shader count once; entries whose shader is null or
    // destroyed are left out.
    std::set<const Shader*> shaders;
    for (const Variant& variant : variants)
        if (variant.shader) shaders.insert(variant.shader.get());
    return static_cast<int>(shaders.size());
}

} // namespace OmbraEngine
