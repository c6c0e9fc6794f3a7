#include "app/Lists.h"

#include "bindings/engine/module.h"
#include "bindings/fixtures/module.h"
#include "bindings/host/module.h"
#include "bindings/net/module.h"
#include "engine/RectTransform.h"
#include "engine/SceneNode.h"
#include "engine/TextAsset.h"

// An entry a line, by name.
// clang-format off

std::span<const LuaInterface::Module* const> Lists::modules() {
    using namespace Bindings;
    static const LuaInterface::Module* const all[]{
        &engineModule(),
        &fixturesModule(),
        &hostModule(),
        &netModule(),
    };
    return all;
}

std::span<TypeInfo* const> Lists::storedClasses() {
    using namespace OmbraEngine;
    static TypeInfo* const all[]{
        &RectTransform::Type,
        &SceneNode::Type,
        &TextAsset::Type,
        &Transform::Type,
    };
    return all;
}
