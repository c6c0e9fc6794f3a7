#include "app/Lists.h"

#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/fixtures/module.h"
#include "bindings/host/input/module.h"
#include "bindings/host/module.h"
#include "bindings/net/module.h"
#include "bindings/util/math/module.h"
#include "engine/RectTransform.h"
#include "engine/SceneNode.h"
#include "engine/TextAsset.h"
#include "engine/graphics/Cubemap.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRenderer.h"

// An entry a line, by name.
// clang-format off

std::span<const LuaInterface::Module* const> Lists::modules() {
    using namespace Bindings;
    static const LuaInterface::Module* const all[]{
        &engineModule(),
        &engineUiModule(),
        &fixturesModule(),
        &graphicsModule(),
        &hostModule(),
        &mathModule(),
        &inputModule(),
        &netModule(),
    };
    return all;
}

std::span<TypeInfo* const> Lists::storedClasses() {
    using namespace OmbraEngine;
    static TypeInfo* const all[]{
        &Canvas::Type,
        &CanvasGroup::Type,
        &CanvasRenderer::Type,
        &Cubemap::Type,
        &RectTransform::Type,
        &RenderTexture::Type,
        &SceneNode::Type,
        &Sprite::Type,
        &TextAsset::Type,
        &Texture2D::Type,
        &Transform::Type,
    };
    return all;
}
