/*
 * Maps each kind of behaviour to a newly made object, and logs the values that stand for no kind.
 */
#include "world/behaviours/KZBehaviorCache.h"

#include "engine/Log.h"
#include "world/behaviours/KZAutoMoveBehavior.h"
#include "world/behaviours/KZAvatarMoveBehavior.h"
#include "world/behaviours/KZFlyBehavior.h"
#include "world/behaviours/KZMoveBehavior.h"
#include "world/behaviours/KZSkillJumpBehavior.h"
#include "world/behaviours/KZSkillMoveBehavior.h"
#include "world/behaviours/KZTurnBehavior.h"

Ref<KZBehavior> KZBehaviorCache::CreateBehavior(BehaviorType behaviorType) {
    // The number is the fallback name for the log: a value without a case passes through the
    // switch and is reported by it.
    std::string name = std::to_string(int(behaviorType));
    switch (behaviorType) {
    case BehaviorType::Move:
        return make<KZMoveBehavior>();
    case BehaviorType::AvatarMove:
        return make<KZAvatarMoveBehavior>();
    case BehaviorType::Turn:
        return make<KZTurnBehavior>();
    case BehaviorType::SkillJump:
        return make<KZSkillJumpBehavior>();
    case BehaviorType::SkillMove:
        return make<KZSkillMoveBehavior>();
    case BehaviorType::Fly:
        return make<KZFlyBehavior>();
    case BehaviorType::AutoMove:
        return make<KZAutoMoveBehavior>();
    // Invalid and NumType are enumerators but no behaviours, so they leave the switch with their
    // names and share the error and the null result below.
    case BehaviorType::Invalid:
        name = "Invalid";
        break;
    case BehaviorType::NumType:
        name = "NumType";
        break;
    }
    OmbraEngine::Log::error("bad behaviorType: " + name);
    return nullptr;
}
