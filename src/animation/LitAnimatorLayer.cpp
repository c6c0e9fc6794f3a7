/*
 * Describes the layer to the object system: its type, and its state machine and name as stored
 * fields.
 */
#include "animation/LitAnimatorLayer.h"

#include "util/object/Field.h"

constinit TypeInfo LitAnimatorLayer::Type{describe<LitAnimatorLayer, Object>("LitAnimatorLayer")};

std::span<const Field> LitAnimatorLayer::fields() {
    static constexpr Field all[]{
        stored<&LitAnimatorLayer::stateMachine>("stateMachine"),
        stored<&LitAnimatorLayer::name>("name"),
    };
    return all;
}
