/*
 * Describes to Lua the component that stands for an object in the world, and the sender of its
 * moves. Most members are bound directly, but a few go through the adapters in the unnamed
 * namespace, which turn Lua reference numbers into LuaRegistryRef or do several steps in one call.
 * An adapter that takes the object as its first parameter is bound as a method, just like a member
 * function.
 */
#include "host/lua/Class.h"
#include "ui/hud/HUDTextItem.h"
#include "world/behaviours/KZBehaviorCache.h"
#include "world/objects/KZObjectComponent.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

// Scripts name the references that they have made by their numbers.
void initObjRef(KZObjectComponent& object, lua_State* L, int number, bool isHost) {
    object.InitObjRef(LuaRegistryRef::takeOver(L, number), isHost);
}

// Both callback and parameter arrive as registry numbers, and each is wrapped in its own
// LuaRegistryRef, the form that KZObjectComponent::AddTimer takes.
int addObjectTimer(KZObjectComponent& object, lua_State* L, float ttl, bool once, int callback,
                   int parameter) {
    return object.AddTimer(ttl, once, LuaRegistryRef::takeOver(L, callback),
                           LuaRegistryRef::takeOver(L, parameter));
}

// Returns the script's own object for this component. GetLuaKZObjectRef() gives just the number;
// this looks the number up in the registry, so that a component holding 12 returns the value
// stored at registry index 12.
int getKZObject(lua_State* L) {
    const int number = LuaStatic::CheckObj<KZObjectComponent>(L, 1)->GetLuaKZObjectRef();
    // With no reference there is nothing to look up, and the call returns no values, which a
    // script that assigns the result sees as nil.
    if (number == LUA_NOREF) return 0;
    lua_rawgeti(L, LUA_REGISTRYINDEX, number);
    return 1;
}

// Creates the behaviour, gives it its callback and attaches it to the object, so that a script
// needs one call instead of three. The result is the same behaviour that the object was given.
Ref<KZBehavior> addBehavior(KZObjectComponent& object, BehaviorType type, LuaRegistryRef onFinish) {
    Ref<KZBehavior> behavior = KZBehaviorCache::CreateBehavior(type);
    // For a type that yields no behaviour the object is left unchanged, and onFinish is dropped
    // without being called here.
    if (!behavior) return nullptr;
    // Set before AddBehavior, so the behaviour already has its callback when the object receives
    // it.
    behavior->SetOnFinishCallback(std::move(onFinish));
    object.AddBehavior(behavior);
    return behavior;
}

} // namespace

ClassTable kzObjectComponent() {
    // MaxUpAdjustSpeed is really the static GroundTilt::maxSpeed, so setting it affects more than
    // one object; EnableHudText is static too. hostMoveSync has no setter. InitObjRef, AddBehavior
    // and AddTimer use the adapters above, and GetKZObject is raw because it handles the Lua stack
    // itself.
    return Class<KZObjectComponent>()
        .staticField<&GroundTilt::maxSpeed>("MaxUpAdjustSpeed")
        .field<&KZObjectComponent::SwimHeight>("SwimHeight")
        .property<&KZObjectComponent::moveStyle, &KZObjectComponent::setMoveStyle>("moveStyle")
        .property<&KZObjectComponent::hostMoveSync>("hostMoveSync")
        .staticField<&KZObjectComponent::EnableHudText>("EnableHudText")
        .field<&KZObjectComponent::IsHost>("IsHost")
        .field<&KZObjectComponent::IsFourfeet>("IsFourfeet")
        .field<&KZObjectComponent::LogMove>("LogMove")
        .field<&KZObjectComponent::m_feetGap>("m_feetGap")
        .field<&KZObjectComponent::m_maxUpAdjustHeight>("m_maxUpAdjustHeight")
        .function<&KZObjectComponent::ClearStaticState>("ClearStaticState")
        .method<&KZObjectComponent::GetLuaKZObjectRef>("GetLuaKZObjectRef")
        .method<&KZObjectComponent::GetLocalPosThreadSafe>("GetLocalPosThreadSafe")
        .method<&KZObjectComponent::SetLocalPos>("SetLocalPos")
        .method<&KZObjectComponent::SetAnimationObj>("SetAnimationObj")
        .method<&KZObjectComponent::GetAnimationObj>("GetAnimationObj")
        .method<&KZObjectComponent::GetLocalForwardThreadSafe>("GetLocalForwardThreadSafe")
        .method<&KZObjectComponent::SetLocalForward>("SetLocalForward")
        .method<&KZObjectComponent::ForceSyncMove>("ForceSyncMove")
        .method<&KZObjectComponent::OnJumpingChang>("OnJumpingChang")
        .method<&KZObjectComponent::GetModelRadius>("GetModelRadius")
        .method<&initObjRef>("InitObjRef")
        .method<&KZObjectComponent::OnClick>("OnClick")
        .method<&KZObjectComponent::OnClickEx>("OnClickEx")
        .method<&KZObjectComponent::GetCursorID>("GetCursorID")
        .method<&KZObjectComponent::AdjustDirectionBySupportPlane>("AdjustDirectionBySupportPlane")
        .method<&KZObjectComponent::StopAdjustDirectionBySupportPlane>("StopAdjustDirectionBySupportPlane")
        .method<&KZObjectComponent::SetDirection>("SetDirection")
        .method<&addBehavior>("AddBehavior")
        .method<&KZObjectComponent::RemoveBehavior>("RemoveBehavior")
        .method<&KZObjectComponent::ClearAllBehavior>("ClearAllBehavior")
        .method<&KZObjectComponent::GetBehavior>("GetBehavior")
        .method<&KZObjectComponent::SetHudTextString>("SetHudTextString")
        .method<&KZObjectComponent::HoldHudOnCurPos>("HoldHudOnCurPos")
        .method<&KZObjectComponent::GetInteractiveGrassMove>("GetInteractiveGrassMove")
        .method<&KZObjectComponent::EnableInteractiveGrassMove>("EnableInteractiveGrassMove")
        .method<&KZObjectComponent::DisableInteractiveGrassMove>("DisableInteractiveGrassMove")
        .method<&addObjectTimer>("AddTimer")
        .method<&KZObjectComponent::RemoveTimer>("RemoveTimer")
        .method<&KZObjectComponent::ResetTimer>("ResetTimer")
        .method<&KZObjectComponent::AddRegion>("AddRegion")
        .method<&KZObjectComponent::ClearRegions>("ClearRegions")
        .function<&KZObjectComponent::OverrideHostPos>("OverrideHostPos")
        .raw<&getKZObject>("GetKZObject");
}

ClassTable kzObjectMoveSync() {
    // syncInterval is static, so one value serves all senders, and ClearStaticState needs no
    // object.
    return Class<KZObjectMoveSync>()
        .staticField<&KZObjectMoveSync::syncInterval>("syncInterval")
        .function<&KZObjectMoveSync::ClearStaticState>("ClearStaticState")
        .method<&KZObjectMoveSync::SyncMove>("SyncMove")
        .method<&KZObjectMoveSync::SyncMoveEx>("SyncMoveEx")
        .method<&KZObjectMoveSync::ForceSyncMove>("ForceSyncMove")
        .method<&KZObjectMoveSync::Calibrate>("Calibrate");
}

} // namespace Bindings
