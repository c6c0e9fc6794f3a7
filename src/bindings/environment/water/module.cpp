/*
 * Binds the clear water command buffer and wraps its single class table in a module. Most entries
 * are static, so a script that changes one changes it for the whole class, not for one object.
 */
#include "bindings/environment/water/module.h"

#include "environment/water/CommandBuffer_ClearWater.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

// functionEnabled and m_Material go through setters, unlike the bare fields beside them. The
// builder is static because the module below is its only user, so no other file can link to it.
static ClassTable clearWater() {
    using W = CommandBuffer_ClearWater;
    return Class<W>()
        .staticProperty<&W::functionEnabled, &W::setFunctionEnabled>("functionEnabled")
        .staticField<&W::drawUnderWater>("drawUnderWater")
        .staticField<&W::rendererQueueInWater>("rendererQueueInWater")
        .staticField<&W::underWaterShaderName>("underWaterShaderName")
        .field<&W::m_BlurShader>("m_BlurShader")
        .property<&W::material, &W::setMaterial>("m_Material")
        .staticField<&W::underWaterTransparentShaderName>("underWaterTransparentShaderName")
        .staticField<&W::ignoreShaders>("ignoreShaders");
}

const Module& environmentWaterModule() {
    static const Module module{
        .classes{
            clearWater(),
        },
        .enums{},
    };
    return module;
}

} // namespace Bindings
