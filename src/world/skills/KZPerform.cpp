/*
 * Tells the type system the stage record's name and its base.
 */
#include "world/skills/KZPerform.h"

constinit TypeInfo KZPerform::Type{describe<KZPerform, Object>("KZPerform")};
