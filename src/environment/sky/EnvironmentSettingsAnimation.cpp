/*
 * Describes the component's type and names five of its members as stored fields; clip, layer and
 * controlledParam are what EnvironmentSettingsAnimator::AddAnimation reads, while aniMode and
 * scaleCurve play no part in it.
 */
#include "environment/sky/EnvironmentSettingsAnimation.h"

#include "util/object/Field.h"

constinit TypeInfo EnvironmentSettingsAnimation::Type{
    describe<EnvironmentSettingsAnimation, OmbraEngine::ScriptBehaviour>("EnvironmentSettingsAnimation")};

std::span<const Field> EnvironmentSettingsAnimation::fields() {
    static constexpr Field all[]{
        stored<&EnvironmentSettingsAnimation::aniMode>("aniMode"),
        stored<&EnvironmentSettingsAnimation::clip>("clip"),
        stored<&EnvironmentSettingsAnimation::layer>("layer"),
        stored<&EnvironmentSettingsAnimation::controlledParam>("controlledParam"),
        stored<&EnvironmentSettingsAnimation::scaleCurve>("scaleCurve"),
    };
    return all;
}
