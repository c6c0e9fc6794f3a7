/*
 * Collects the sky class tables and the sky types that have no table here into one module. The
 * builders are declared by hand because no header carries them, so a new class needs its
 * definition, a declaration and an entry in the list.
 */
#include "bindings/environment/sky/module.h"

#include "environment/lights/map_4_5_LightController.h"
#include "environment/sky/AltitudeFogSettings.h"
#include "environment/sky/EnvironmentSettingsAnimator.h"
#include "environment/sky/Seawater.h"
#include "environment/sky/SkyBoxBehavior.h"
#include "environment/sky/TimeOfDay.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable environmentSettings();
ClassTable environmentSettingsAnimation();
ClassTable environmentUtility();
ClassTable skyBoxAndFog();
ClassTable skySettings();

// The static is initialised once, even when several threads make the first call together, and the
// reference stays valid until the program ends.
const Module& environmentSkyModule() {
    static const Module module{
        .classes{
            environmentSettings(),
            environmentSettingsAnimation(),
            environmentUtility(),
            skyBoxAndFog(),
            skySettings(),
        },
        .storedOnly{
            &AltitudeFogSettings::Type,
            &EnvironmentSettingsAnimator::Type,
            &Seawater::Type,
            &SkyBoxBehavior::Type,
            &TimeOfDay::Type,
            &map_4_5_LightController::Type,
        },
    };
    return module;
}

} // namespace Bindings
