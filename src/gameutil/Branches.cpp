/*
 * Gives scripts a type test, vector helpers and setters that work on a whole tree of nodes. The
 * setters for renderers resolve a property name once and then visit each renderer below the node;
 * those for layers pass the tree to shared helpers. branchFunctions lists them under the names
 * that scripts use.
 */
#include "effects/FxOne.h"
#include "engine/physics/Collider.h"
#include "environment/sky/SkyBoxBehavior.h"
#include "gameutil/GameUtil.h"
#include "host/lua/LuaStringToTypeMapper.h"
#include "host/scene/KZOmbraHelper.h"
#include "host/scene/RendererExtension.h"

// Types, distances, and what is set on a node and all below it, active or not.

using namespace LuaInterface;
using OmbraEngine::Renderer;
using OmbraEngine::SceneNode;

namespace GameUtil {

namespace {

bool IsInstanceOfType(Checked<Object> object, lua_State* L) {
    // The type is given either by name or as a TypeInfo object. Lua counts numbers as strings
    // here, so a number is looked up as a name too.
    return object->type().is(lua_isstring(L, 2) ? LuaStringToTypeMapper::RequireTypeByName(textAt(L, 2))
                                                : *LuaStatic::CheckObj<TypeInfo>(L, 2));
}

float Distance(Vector3 a, Vector3 b) { return (b - a).length(); }
float DistanceH(Vector3 a, Vector3 b) { return KZOmbraHelper::GetMagnitudeH(b - a); }
Vector3 Lerp(Vector3 a, Vector3 b, Unchecked<float> t) { return OmbraEngine::lerp(a, b, t.value); }

// Set is a template argument, so one loop serves colours and floats; each entry in the table below
// picks its own setter.
template <class Value, auto Set>
void setOnRenderers(Checked<SceneNode> node, std::string_view name, Value value) {
    const OmbraEngine::PropertyId property(name);
    // The argument true takes in renderers on inactive nodes.
    for (Renderer* renderer : node->GetComponentsInChildren<Renderer>(true)) Set(*renderer, property, value);
}

// Layer 31 makes the mask negative.
void SetColliderLayer(Checked<SceneNode> node, int layer, std::int32_t exceptLayers) {
    // The cast keeps the bits: -2147483648 becomes 0x80000000, the mask with just bit 31 set.
    KZOmbraHelper::SetComponentsLayer<OmbraEngine::Collider>(node, layer,
                                                             static_cast<std::uint32_t>(exceptLayers));
}
void SetRendererLayer(Checked<SceneNode> node, int layer) { FxOne::setRendererLayer(node, layer); }

void AddSkyBoxBehavior(lua_State* L) { boundArgument<SceneNode>(L).AddComponent<SkyBoxBehavior>(); }

} // namespace

Family branchFunctions() {
    using namespace OmbraExtensions::RendererExtension;
    static constexpr Function all[]{
        entry<&IsInstanceOfType>("IsInstanceOfType"),
        entry<&Distance>("Distance"),
        entry<&DistanceH>("DistanceH"),
        entry<&Lerp>("Lerp"),
        entry<&setOnRenderers<Color, &SetColorProperty>>("SetMaterialsColor"),
        entry<&setOnRenderers<float, &SetFloatProperty>>("SetMaterialsFloat"),
        entry<&SetColliderLayer>("SetColliderLayer"),
        entry<&SetRendererLayer>("SetRendererLayer"),
        entry<&AddSkyBoxBehavior>("AddSkyBoxBehavior"),
    };
    return all;
}

} // namespace GameUtil
