/*
 * Registers shaders in a list as they are constructed, so that Find can look one up by name, and
 * describes their stored fields. A shader leaves the list in its destructor, which may run later
 * than its destruction as an engine object; Find therefore skips those marked as destroyed, and
 * falls back to the built-in assets.
 */
#include "engine/graphics/Shader.h"

#include "engine/Engine.h"
#include "engine/graphics/BuiltInAssets.h"
#include "engine/graphics/Graphics.h"
#include "util/object/Field.h"

#include <ranges>

namespace OmbraEngine {

constinit TypeInfo Shader::Type{describe<Shader, EngineObject>("OmbraEngine.Shader")};

std::span<const Field> Shader::fields() {
    static constexpr Field all[]{
        stored<&Shader::properties>("properties"),   stored<&Shader::tags>("tags"),
        stored<&Shader::renderQueue>("renderQueue"), stored<&Shader::passCount>("passCount"),
        stored<&Shader::maximumLOD>("maximumLOD"),
    };
    return all;
}

std::span<const Field> Shader::Tag::fields() {
    static constexpr Field all[]{stored<&Tag::name>("name"), stored<&Tag::value>("value")};
    return all;
}

// Apart from all the other objects, so that a search doesn't grow with the scene. Never freed, like those.
static std::vector<Shader*>& inMemory() {
    static auto& shaders = *new std::vector<Shader*>;
    return shaders;
}

Shader::Shader() { inMemory().push_back(this); }
Shader::~Shader() { std::erase(inMemory(), this); }

Shader* Shader::Find(std::string_view name) {
    // Newest first: of two shaders with the same name, the one constructed later wins.
    for (Shader* shader : std::views::reverse(inMemory()))
        if (!shader->destroyed() && shader->name() == name) return shader;
    return enginePart<BuiltInAssets>().shader(name);
}

ShaderGlobals& Shader::globals() { return Graphics::current().shaders; }

} // namespace OmbraEngine
