#pragma once

#include "world/objects/KZBehavior.h"

// Makes the behaviours. None is used twice, since a script may keep one beyond its end.
namespace KZBehaviorCache {

Ref<KZBehavior> CreateBehavior(BehaviorType behaviorType); // null, and an error in the log, for no kind

} // namespace KZBehaviorCache
