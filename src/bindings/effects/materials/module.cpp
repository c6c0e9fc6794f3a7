#include "bindings/effects/materials/module.h"

#include "effects/materials/MaterialFxPlayer.h"
#include "effects/materials/PlayerFxTexture.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {
namespace {

// A list that may be missing: reading it is an error until it has been set.
template <auto Field> struct GivenList;
template <class T, class List, std::optional<List> T::*Field> struct GivenList<Field> {
    static const List& get(const T& owner) {
        return owner.*Field ? *(owner.*Field) : throw NullReferenceException();
    }
    static void set(T& owner, List list) { owner.*Field = std::move(list); }
};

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
