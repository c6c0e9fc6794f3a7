/*
 * Builds the Lua tables for shaders and shader variant collections. Most of the work is for the
 * global shader values, which live in the one object that Shader::globals returns. Keyed turns a
 * member of ShaderValues into a free function that takes a name or an id, and addGlobal registers
 * the getter and setter in both forms. The table is filled by reference first and finished with
 * the ordinary members.
 */
#include "bindings/Via.h"
#include "bindings/engine/graphics/PropertyName.h"
#include "engine/graphics/ShaderVariantCollection.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// Binds a member function of the globals as a free function, for calls that need no property key,
// such as those for keywords.
template <auto Member> constexpr auto global = via<&Shader::globals, Member>;
// Getter and setter for a data member of the globals, used for the static properties.
template <auto Field> constexpr auto getGlobal = getterOf<Field, &Shader::globals>;
template <auto Field> constexpr auto setGlobal = setterOf<Field, &Shader::globals>;

// A member of the global values, for a property that is given by a Key: its name, or the number of its id.
template <class Key, auto Member, class = decltype(Member)> struct Keyed;
// Matching on the member's type splits off the leading PropertyId and leaves the result R and the
// other arguments A, so call needs no overload for each kind of value.
template <class Key, auto Member, class R, class... A>
struct Keyed<Key, Member, R (ShaderValues::*)(PropertyId, A...)> {
    static R call(Key key, A... a) {
        // The globals are fetched and the key is made into a PropertyId on each call; nothing is
        // kept between calls.
        return (Shader::globals().*Member)(PropertyId(key), std::forward<A>(a)...);
    }
};
// Getters may be const, which is a different type and wouldn't match above. This one inherits call
// by naming the type without const, while Member stays the const pointer.
template <class Key, auto Member, class R, class... A>
struct Keyed<Key, Member, R (ShaderValues::*)(PropertyId, A...) const>
    : Keyed<Key, Member, R (ShaderValues::*)(PropertyId, A...)> {};

template <auto Member> constexpr auto byName = &Keyed<std::string_view, Member>::call;
template <auto Member> constexpr auto byId = &Keyed<int, Member>::call;

// SetGlobalFloat and GetGlobalFloat take the name, their "_2" the id.
template <auto Get, auto Set>
void addGlobal(EngineClass<Shader>& table, const std::string& kind, const char* name = "",
               const char* id = "_2") {
    // For Float this adds GetGlobalFloat and SetGlobalFloat by name, then GetGlobalFloat_2 and
    // SetGlobalFloat_2 by id.
    table.function<byName<Get>>("GetGlobal" + kind + name)
        .template function<byName<Set>>("SetGlobal" + kind + name)
        .template function<byId<Get>>("GetGlobal" + kind + id)
        .template function<byId<Set>>("SetGlobal" + kind + id);
}

// An array has them once more, as "_3" and "_4".
template <class Element> void addGlobalArray(EngineClass<Shader>& table, const std::string& kind) {
    // add is a function pointer, which carries no default arguments, so both suffixes are spelled
    // out below.
    constexpr auto add = addGlobal<&ShaderValues::GetArray<Element>, &ShaderValues::SetArray<Element>>;
    add(table, kind, "", "_2");
    // The same functions under further names: GetGlobalFloatArray_3 takes a name,
    // GetGlobalFloatArray_4 an id.
    add(table, kind, "_3", "_4");
}

bool isSupported(const Shader&) { return true; }
void WarmupAllShaders() {} // nothing is compiled

} // namespace

ClassTable shader() {
    // Kept as a named object because the helpers add to it by reference.
    EngineClass<Shader> table;
    addGlobal<&ShaderValues::GetFloat, &ShaderValues::SetFloat>(table, "Float");
    addGlobal<&ShaderValues::GetInt, &ShaderValues::SetInt>(table, "Int");
    addGlobal<&ShaderValues::GetVector, &ShaderValues::SetVector>(table, "Vector");
    addGlobal<&ShaderValues::GetColor, &ShaderValues::SetColor>(table, "Color");
    addGlobal<&ShaderValues::GetMatrix, &ShaderValues::SetMatrix>(table, "Matrix");
    addGlobal<&ShaderValues::GetTexture, &ShaderValues::SetTexture>(table, "Texture");
    addGlobalArray<float>(table, "FloatArray");
    addGlobalArray<Vector4>(table, "VectorArray");
    addGlobalArray<Matrix4x4>(table, "MatrixArray");
    // maximumLOD belongs to one shader, globalMaximumLOD to the shared globals.
    return table.property<&isSupported>("isSupported")
        .field<&Shader::maximumLOD>("maximumLOD")
        .readOnlyField<&Shader::renderQueue>("renderQueue")
        .function<&Shader::Find>("Find")
        .function<&Shader::PropertyToID>("PropertyToID")
        .function<global<&ShaderKeywords::EnableKeyword>>("EnableKeyword")
        .function<global<&ShaderKeywords::DisableKeyword>>("DisableKeyword")
        .function<global<&ShaderKeywords::IsKeywordEnabled>>("IsKeywordEnabled")
        .staticProperty<getGlobal<&ShaderGlobals::maximumLOD>, setGlobal<&ShaderGlobals::maximumLOD>>(
            "globalMaximumLOD")
        .staticProperty<getGlobal<&ShaderGlobals::renderPipeline>,
                        setGlobal<&ShaderGlobals::renderPipeline>>("globalRenderPipeline")
        .function<&WarmupAllShaders>("WarmupAllShaders")
        .function<byId<&ShaderValues::SetBuffer>>("SetGlobalBuffer") // these two the other way round
        .function<byName<&ShaderValues::SetBuffer>>("SetGlobalBuffer_2");
}

// isWarmedUp can only be read by scripts, which call WarmUp on the collection.
ClassTable shaderVariantCollection() {
    return EngineClass<ShaderVariantCollection>()
        .property<&ShaderVariantCollection::shaderCount>("shaderCount")
        .property<&ShaderVariantCollection::variantCount>("variantCount")
        .readOnlyField<&ShaderVariantCollection::isWarmedUp>("isWarmedUp")
        .method<&ShaderVariantCollection::WarmUp>("WarmUp");
}

} // namespace Bindings
