#pragma once

#include "engine/graphics/Primitives.h"

#include <functional>
#include <string>

namespace OmbraEngine {

class Engine;
class Material;
class Resources;
class Shader;

// The shaders, materials and meshes that the engine brings along: enginePart<BuiltInAssets>(). They are
// resources like any other, made when asked for and swept away when nobody refers to them.
class BuiltInAssets {
public:
    explicit BuiltInAssets(Engine& engine);

    // Whoever needs a shader of his own adds it at the start; `declare` fills in a new one of that name.
    void addShader(std::string name, std::function<void(Shader&)> declare);
    Shader* shader(std::string_view name); // null when there is none

    // What is drawn with unless somebody says otherwise. Their shaders are "Default/Surface" and so on, and
    // have "_Color" and "_MainTex".
    enum class Use { Surface, Sprite, Interface, Text };
    Material* material(Use use);

    Mesh* mesh(PrimitiveType type); // throws for a number that is no primitive

private:
    Resources& m_resources;
};

} // namespace OmbraEngine
