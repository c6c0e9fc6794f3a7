#include "bindings/Via.h"
#include "engine/StaticBatchingUtility.h"
#include "engine/TextAsset.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

template <auto Member> constexpr auto loader = ofEngine<&Engine::resources, Member>;

EngineObject* load(Resources& resources, std::string_view path) { return resources.Load(path); }
void combine(SceneNode* staticBatchRoot) { StaticBatchingUtility::Combine(staticBatchRoot); }
void combineEx(const std::vector<SceneNode*>& gos, SceneNode* staticBatchRoot) {
    StaticBatchingUtility::Combine(gos, staticBatchRoot);
}

} // namespace

ClassTable textAsset() {
    return EngineClass<TextAsset>().property<&TextAsset::bytes>("bytes").property<&TextAsset::text>("text");
}

ClassTable resources() {
    return Class<Resources>()
        .function<loader<&load>>("Load")
        .function<loader<&Resources::UnloadAsset>>("UnloadAsset")
        .function<loader<&Resources::UnloadUnusedAssets>>("UnloadUnusedAssets");
}

ClassTable sortingLayer() {
    return Class<SortingLayer>()
        .readOnlyField<&SortingLayer::id>("id")
        .property<&SortingLayer::name>("name")
        .property<&SortingLayer::value>("value")
        .staticProperty<&SortingLayer::layers>("layers")
        .function<&SortingLayer::GetLayerValueFromID>("GetLayerValueFromID")
        .function<&SortingLayer::GetLayerValueFromName>("GetLayerValueFromName")
        .function<&SortingLayer::NameToID>("NameToID")
        .function<&SortingLayer::IDToName>("IDToName")
        .function<&SortingLayer::IsValid>("IsValid");
}

ClassTable staticBatchingUtility() {
    return Class<StaticBatchingUtility>().function<&combine>("Combine").function<&combineEx>("CombineEx");
}

} // namespace Bindings
