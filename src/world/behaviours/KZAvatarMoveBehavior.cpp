/*
 * Registers the type; the header hands the work to the controller.
 */
#include "world/behaviours/KZAvatarMoveBehavior.h"

constinit TypeInfo KZAvatarMoveBehavior::Type{
    describe<KZAvatarMoveBehavior, KZBehavior>("KZAvatarMoveBehavior")};
