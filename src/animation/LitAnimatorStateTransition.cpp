/*
 * Ties the members of a transition and of its conditions to the names that they have in stored
 * data. The string is the key, so renaming a member is harmless to that data, while changing its
 * string is not.
 */
#include "animation/LitAnimatorStateTransition.h"

#include "util/object/Field.h"

#include <limits>

constinit TypeInfo LitAnimatorStateTransition::Type{
    describe<LitAnimatorStateTransition, Object>("LitAnimatorStateTransition")};

std::span<const Field> LitAnimatorCondition::fields() {
    // The parameter is stored as plain text; assigning it to a LitParameterName computes the hash
    // as well.
    static constexpr Field all[]{
        stored<&LitAnimatorCondition::mode>("mode"),
        stored<&LitAnimatorCondition::threshold>("threshold"),
        stored<&LitAnimatorCondition::parameter>("parameter"),
    };
    return all;
}

std::span<const Field> LitAnimatorStateTransition::fields() {
    using T = LitAnimatorStateTransition;
    static constexpr Field all[]{
        stored<&T::conditions>("conditions"),
        stored<&T::destinationStateID>("destinationStateID"),
        stored<&T::isExit>("isExit"),
        stored<&T::canTransitionToSelf>("canTransitionToSelf"),
        stored<&T::hasExitTime>("hasExitTime"),
        stored<&T::exitTime>("exitTime"),
        stored<&T::hasFixedDuration>("hasFixedDuration"),
        stored<&T::duration>("duration"),
        stored<&T::offset>("offset"),
        stored<&T::interruptionSource>("interruptionSource"),
    };
    return all;
}
