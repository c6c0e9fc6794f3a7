#include "bindings/effects/materials/module.h"

#include "bindings/GivenList.h"
#include "effects/materials/MaterialFxPlayer.h"
#include "effects/materials/PlayerFxTexture.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {
namespace {

ClassTable materialFx() {
    using Names = GivenList<&MaterialFx::propertyNames>;
    using Kinds = GivenList<&MaterialFx::isColor>;
    return Class<MaterialFx>()
        .property<&MaterialFx::fxname, &MaterialFx::setFxname>("fxname")
        .field<&MaterialFx::mode>("mode")
        .field<&MaterialFx::wrapMode>("wrapMode")
        .field<&MaterialFx::clip>("clip")
        .property<&Names::get, &Names::set>("propertyNames")
        .property<&Kinds::get, &Kinds::set>("isColor");
}

ClassTable materialFxPlayer() {
    using Renderers = GivenList<&MaterialFxPlayer::meshRenders>;
    return Class<MaterialFxPlayer>()
        .property<&MaterialFxPlayer::versionFlag_MaterialLeakFixed>("versionFlag_MaterialLeakFixed")
        .property<&Renderers::get, &Renderers::set>("meshRenders")
        .method<&MaterialFxPlayer::SetMaterialToOris>("SetMaterialToOris")
        .method<&MaterialFxPlayer::Play>("Play")
        .method<&MaterialFxPlayer::Stop>("Stop")
        .method<&MaterialFxPlayer::OnModelChanged>("OnModelChanged");
}

} // namespace

const Module& effectsMaterialsModule() {
    static const Module module{
        .classes{
            materialFx(),
            materialFxPlayer(),
        },
        .enums{},
        .storedOnly{
            &MaterialParameters::Type,
            &PlayerFxTexture::Type,
        },
    };
    return module;
}

} // namespace Bindings
