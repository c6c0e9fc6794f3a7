#include "effects/FxLOD.h"
#include "effects/FxLinkingEffectMan.h"
#include "effects/FxMultiParts.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {
namespace {

using HangToInfo = FxMultiParts::HangToInfo;

// Scripts share the entries with the component, where a copy of its list would have new ones.
std::vector<Ref<HangToInfo>> hangToInfos(const FxMultiParts& parts) {
    if (!parts.hangToInfos) throw NullReferenceException();
    return {parts.hangToInfos->begin(), parts.hangToInfos->end()};
}

void setHangToInfos(FxMultiParts& parts, std::vector<Ref<HangToInfo>> entries) {
    parts.hangToInfos.emplace(entries.begin(), entries.end());
}

} // namespace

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
    return Class<FxMultiParts>().property<&hangToInfos, &setHangToInfos>("hangToInfos");
}

ClassTable hangToInfo() {
    return Class<HangToInfo>()
        .field<&HangToInfo::hangPointName>("hangPointName")
        .field<&HangToInfo::m_GfxPath>("GfxPath");
}

} // namespace Bindings
