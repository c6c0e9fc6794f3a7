/*
 * Registers a maker for each default shader, material and primitive mesh under a path, and later
 * hands the asset out by loading that same path. Both sides build the path with one helper, so
 * they can't drift apart. A material's maker looks its shader up by name when it runs.
 */
#include "engine/graphics/BuiltInAssets.h"

#include "engine/Engine.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

#include <fmt/format.h>

namespace OmbraEngine {

namespace {

struct Standard {
    const char* name;
    bool transparent;
};
// The order must match the Use enum, because material() takes the enum's number as the index:
// Use::Text is 3 and gets the fourth row.
constexpr Standard standards[]{
    // by their use
    {"Default/Surface", false},
    {"Default/Sprite", true},
    {"Default/Interface", true},
    {"Default/Text", true},
};

void declare(Shader& shader, const Standard& standard) {
    shader.properties.SetColor("_Color", Color::white());
    shader.properties.SetTexture("_MainTex", nullptr);
    shader.tags = {{"RenderType", standard.transparent ? "Transparent" : "Opaque"}};
    shader.renderQueue = standard.transparent ? Shader::transparentQueue : Shader::opaqueQueue;
}

std::string pathOf(std::string_view kind, std::string_view name) {
    return fmt::format("Built-in/{}/{}", kind, name);
}

} // namespace

BuiltInAssets::BuiltInAssets(Engine& engine) : m_resources(engine.resources) {
    for (const Standard& standard : standards) {
        // The makers may hold a reference to the row, since the table is static and outlives them.
        addShader(standard.name, [&standard](Shader& shader) { declare(shader, standard); });
        m_resources.add(pathOf("Materials", standard.name),
                        [&standard] { return make<Material>(Shader::Find(standard.name)); });
    }
    // Quad is the last number counted, so a primitive numbered above it would get no mesh here.
    for (int i = 0; i <= static_cast<int>(PrimitiveType::Quad); ++i) {
        const auto type = static_cast<PrimitiveType>(i);
        m_resources.add(pathOf("Meshes", nameOf(type)), [type] { return makePrimitive(type); });
    }
}

void BuiltInAssets::addShader(std::string name, std::function<void(Shader&)> declare) {
    // The maker owns its copies of the name and of `declare`, so it can run again after the first
    // shader is gone.
    m_resources.add(pathOf("Shaders", name), [name, declare = std::move(declare)] {
        const Ref<Shader> shader = make<Shader>();
        shader->setName(name);
        declare(*shader);
        return shader;
    });
}

Shader* BuiltInAssets::shader(std::string_view name) {
    Shader* shader = m_resources.Load<Shader>(pathOf("Shaders", name));
    // For "default/text" the path still loads "Default/Text", but the names differ and the answer
    // is null.
    return shader && shader->name() == name ? shader : nullptr; // a path ignores letter case, a name doesn't
}

Material* BuiltInAssets::material(Use use) {
    return m_resources.Load<Material>(pathOf("Materials", standards[static_cast<int>(use)].name));
}

Mesh* BuiltInAssets::mesh(PrimitiveType type) {
    return m_resources.Load<Mesh>(pathOf("Meshes", nameOf(type)));
}

} // namespace OmbraEngine
