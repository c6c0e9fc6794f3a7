#include "bindings/GivenList.h"
#include "effects/FxLOD.h"
#include "effects/FxLinkingEffectMan.h"
#include "effects/FxMultiParts.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable fxLinkingEffectMan() {
    return Class<FxLinkingEffectMan>()
        .function<&FxLinkingEffectMan::SetCurrentCamera>("SetCurrentCamera")
        .method<&FxLinkingEffectMan::SetLinkingTransforms>("SetLinkingTransforms")
        .method<&FxLinkingEffectMan::SetLinkingFadeSpeed>("SetLinkingFadeSpeed")
        .method<&FxLinkingEffectMan::SetAllLinkingEffects>("SetAllLinkingEffects")
        .method<&FxLinkingEffectMan::Play>("Play")
        .method<&FxLinkingEffectMan::Stop>("Stop");
}

ClassTable fxLOD() {
    return Class<FxLOD>().staticField<&FxLOD::getNormalFromHeightmap>("getNormalFromHeightmap");
}

ClassTable fxMultiParts() {
    using Infos = GivenList<&FxMultiParts::hangToInfos>;
    return Class<FxMultiParts>().property<&Infos::get, &Infos::set>("hangToInfos");
}

ClassTable hangToInfo() {
    using HangToInfo = FxMultiParts::HangToInfo;
    return Class<HangToInfo>()
        .field<&HangToInfo::hangPointName>("hangPointName")
        .field<&HangToInfo::m_GfxPath>("GfxPath");
}

} // namespace Bindings
