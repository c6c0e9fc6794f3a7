#include "bindings/effects/module.h"

#include "effects/FxDuration.h"
#include "effects/FxLinkingEffect.h"
#include "effects/FxPlayFlags.h"
#include "effects/ParticleToggle.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable fxCacheMan();
ClassTable fxLinkingEffectMan();
ClassTable fxLOD();
ClassTable fxMultiParts();
ClassTable fxOne();
ClassTable hangToInfo();

const Module& effectsModule() {
    static const Module module{
        .classes{
            fxCacheMan(),
            fxLinkingEffectMan(),
            fxLOD(),
            fxMultiParts(),
            fxOne(),
            hangToInfo(),
        },
        .enums{
            enumeration<FxPlayFlags::EnemyEffect>("FxPlayFlags", "EnemyEffect=1"),
        },
        .storedOnly{
            &FxDuration::Type,
            &FxLinkingEffect::Type,
            &ParticleToggle::Type,
        },
    };
    return module;
}

} // namespace Bindings
