/*
 * Ties a scene node to its Lua table and runs what goes on with it: timers, regions, behaviours,
 * the distance to the host, grass and a copy of its pose. Update drives these in a fixed order,
 * and callTable carries events to the table. A call into Lua may destroy the object, so the code
 * asks hasLeft or looks at a member again after such calls. sayFarewell ends the behaviours while
 * the table is still there, then drops the table, timers and grass. The host's position is shared
 * by all objects through statics, which ClearStaticState resets.
 */
#include "world/objects/KZObjectComponent.h"

#include "engine/Log.h"
#include "environment/grass/InteractiveGrassManager.h"
#include "environment/regions/RegionEffect.h"
#include "host/FrameClock.h"
#include "host/StopGameCleaner.h"
#include "host/lua/Callback.h"
#include "host/scene/KZOmbraHelper.h"
#include "host/scene/OmbraDebugHelper.h"
#include "ui/hud/HUDTextItem.h"
#include "ui/hud/KZPateTextComponent.h"
#include "util/object/Field.h"
#include "world/Facing.h"
#include "world/objects/KZBehavior.h"

#include <fmt/format.h>

using namespace OmbraEngine;
using LuaInterface::wLua;

constinit TypeInfo KZObjectComponent::Type{
    describe<KZObjectComponent, AbstractColliderComponent>("KZObjectComponent")};

namespace {

constexpr double distanceReportInterval = 0.5;

// Written by the host object in its Update and read by the others for their distance.
Vector3 HostPos;
std::optional<Vector3> OverridedHostPos;
bool isQuiting = false;

// The variable exists for its initializer, which registers the reset during static initialization.
const bool objectsAreRegistered = StopGameCleaner::Register(KZObjectComponent::ClearStaticState);

} // namespace

std::span<const Field> KZObjectComponent::fields() {
    static constexpr Field all[]{
        stored<&KZObjectComponent::IsHost>("IsHost"),
        stored<&KZObjectComponent::IsFourfeet>("IsFourfeet"),
        stored<&KZObjectComponent::LogMove>("LogMove"),
        stored<&KZObjectComponent::m_feetGap>("m_feetGap"),
        stored<&KZObjectComponent::m_maxUpAdjustHeight>("m_maxUpAdjustHeight"),
    };
    return all;
}

// ---- The Lua table

// The table may be any value, so even the look-up of the method is protected. A failure gives 0.
template <class... A> double KZObjectComponent::callTable(const char* method, const A&... arguments) {
    double result = 0;
    const auto call = [&](lua_State* L) {
        // The stack becomes method, table, arguments: the method is put below the table, which is
        // thus passed as self. For two arguments lua_call gets 3.
        m_state.table.PushValue(L);
        lua_getfield(L, -1, method);
        if (lua_isnil(L, -1))
            throw HostException("MissingMethodException",
                                fmt::format("the Lua table of {} has no method {}",
                                            OmbraDebugHelper::FormatSceneNodePath(*sceneNode()), method));
        lua_insert(L, -2);
        (LuaInterface::LuaValue<A>::push(L, arguments), ...);
        lua_call(L, 1 + sizeof...(A), 1);
        // A method that returns nothing gives 0 here too.
        result = lua_tonumber(L, -1);
    };
    if (m_state.table.hasValue()) wLua::L->protect(std::cref(call));
    return result;
}

void KZObjectComponent::InitObjRef(LuaRegistryRef ObjRef, bool is_host) {
    // A thread job may ask for the pose before the first Update has copied it.
    copyPose();
    IsHost = is_host;
    // A second table is reported, yet it does replace the first.
    if (std::exchange(m_state.table, std::move(ObjRef)).hasValue())
        Log::error("LuaError: set ObjRef only once");
}

int KZObjectComponent::GetLuaKZObjectRef() const {
    return m_state.table.hasValue() ? m_state.table.number() : LUA_NOREF;
}

void KZObjectComponent::OnClickEx(int clickType) { callTable("OnClickEx", clickType); }
int KZObjectComponent::GetCursorID() { return toInteger<int>(callTable("GetCursorID")); }
float KZObjectComponent::GetModelRadius() { return float(callTable("GetModelRadius")); }
void KZObjectComponent::OnJumpingChang(bool isJumping) { callTable("OnJumpingChange", isJumping); }

void KZObjectComponent::setMoveStyle(KZObjectMoveStyle style) {
    if (style == moveStyle()) return;
    // Told before the change, so during the call moveStyle() still gives the old style.
    callTable("OnMoveStyleChange", moveStyle(), style);
    m_state.moveStyle = style;
}

// ---- The pose

void KZObjectComponent::copyPose() {
    const Transform& place = *transform();
    m_state.localPosition = place.localPosition();
    m_state.localRotation = place.localRotation();
}

Vector3 KZObjectComponent::GetLocalPosThreadSafe() {
    // While a thread job is processing, the transform is not touched and the last copy is
    // returned; otherwise the copy is brought up to date first.
    if (!ThreadJobForLua::Processing()) m_state.localPosition = transform()->localPosition();
    return m_state.localPosition;
}

Vector3 KZObjectComponent::GetLocalForwardThreadSafe() {
    if (!ThreadJobForLua::Processing()) m_state.localRotation = transform()->localRotation();
    return m_state.localRotation * Vector3::forward();
}

void KZObjectComponent::SetLocalPos(Vector3 localPos) {
    transform()->setLocalPosition(localPos);
    m_state.localPosition = localPos;
}

void KZObjectComponent::SetLocalForward(Vector3 localForward) {
    Facing::turnLocally(*transform(), localForward);
    // Read back, as turnLocally works out the rotation from the direction.
    m_state.localRotation = transform()->localRotation();
}

void KZObjectComponent::SetDirection(Vector3 dir) {
    Facing::turn(*transform(), KZOmbraHelper::ConvertToGlobalDirection(sceneNode()->parent(), dir));
    // The tilt is worked out from the body's new forward, so it comes after the turn.
    AdjustDirectionBySupportPlane();
}

void KZObjectComponent::AdjustDirectionBySupportPlane() {
    if (IsFourfeet)
        m_state.tilt.adjust(*transform(), m_feetGap, m_maxUpAdjustHeight, FrameClock::DeltaTime);
    else
        m_state.tilt.standUpright();
}

// ---- Behaviours

void KZObjectComponent::AddBehavior(const Ref<KZBehavior>& behavior) {
    // The owner is set before add calls OnAdded.
    behavior->setKZObj(this);
    m_state.behaviors.add(behavior);
    // A callback in add can destroy the object, or it had left before; then nothing may stay in
    // the list.
    if (hasLeft()) m_state.behaviors.discard();
}

void KZObjectComponent::ClearAllBehavior() {
    // Without a Lua state no callback can be called, so the behaviours go silently.
    if (wLua::L)
        m_state.behaviors.clear();
    else
        m_state.behaviors.discard();
}

// ---- The model, and the texts over its head

void KZObjectComponent::SetAnimationObj(SceneNode* obj) {
    m_animationObj = obj;
    m_state.behaviors.tellOfNewModel();
    // The behaviours may have run scripts, so both members are read afresh; a null obj leaves the
    // text's anchor as it was.
    if (m_ptc && m_animationObj) anchorHudText(*m_animationObj);
}

void KZObjectComponent::anchorHudText(SceneNode& branch) {
    const SceneNode* anchor = KZOmbraHelper::FindChildSceneNodeRecursively(branch, "name", "Bip01");
    if (!anchor) return;
    m_ptc->delatPos = anchor->transform()->position() - transform()->position();
    // This runs a script that may remove the text component, hence the second look at m_ptc.
    const float radius = GetModelRadius();
    if (m_ptc) m_ptc->objRadius = radius;
}

void KZObjectComponent::SetHudTextString(const HUDTextItem* item) {
    // While texts are off even a null item passes without an exception.
    if (!EnableHudText) return;
    if (!item) throw NullReferenceException("there is no item to show");
    if (!m_ptc) {
        m_ptc = sceneNode()->AddComponent<KZPateTextComponent>();
        m_ptc->isHost = IsHost;
        anchorHudText(*sceneNode());
    }
    if (m_ptc) m_ptc->SetHudTextString2(*item);
}

void KZObjectComponent::HoldHudOnCurPos() {
    if (m_ptc) m_ptc->HoldOnCurPos();
}

// ---- Timers

int KZObjectComponent::AddTimer(float ttl, bool bOnce, LuaRegistryRef cb, LuaRegistryRef cbparam) {
    if (!m_state.timers) m_state.timers = std::make_unique<KZTimerList>(this);
    const int id = m_state.timers->AddTimer(ttl, bOnce, std::move(cb), std::move(cbparam));
    // An object that has left keeps no timers: the new one goes at once, though its id is still
    // returned.
    if (hasLeft()) RemoveTimer(id);
    return id;
}

void KZObjectComponent::RemoveTimer(int id) {
    if (m_state.timers) m_state.timers->RemoveTimer(id);
}

void KZObjectComponent::ResetTimer(int id) {
    if (m_state.timers) m_state.timers->ResetTimer(id);
}

void KZObjectComponent::tickTimers() {
    if (!m_state.timers) return;
    m_state.timers->Tick();
    if (hasLeft()) m_state.timers->Clear(); // of those that were added in this tick, too
}

// ---- The map

void KZObjectComponent::AddRegion(int id, float l, float t, float r, float b) {
    if (!m_state.regions) m_state.regions = std::make_unique<RegionList>();
    m_state.regions->AddRegion(id, l, t, r, b);
}

void KZObjectComponent::trackRegion() {
    if (!m_state.regions) return;
    const Vector3 position = transform()->position();
    // The table hears of a region only when Tick returns true; the object's height plays no part.
    if (m_state.regions->Tick(position.x, position.z))
        callTable("OnChangeRegion", m_state.regions->CurRegion());
}

InteractiveGrassMove& KZObjectComponent::GetInteractiveGrassMove() {
    if (!m_state.grassMove) m_state.grassMove = make<InteractiveGrassMove>();
    return *m_state.grassMove;
}

void KZObjectComponent::EnableInteractiveGrassMove() {
    InteractiveGrassMove& mover = GetInteractiveGrassMove();
    // Set before the mover is registered, or its first pace would be measured from an old place.
    mover.pace.lastPosition = transform()->position();
    mover.enabled = true;
    InteractiveGrassManager::AddMoveObject(mover);
}

void KZObjectComponent::DisableInteractiveGrassMove() {
    if (!m_state.grassMove) return;
    // The mover itself is kept, so that it can be enabled again.
    m_state.grassMove->enabled = false;
    InteractiveGrassManager::RemoveMoveObject(*m_state.grassMove);
}

// ---- The host

KZObjectMoveSync& KZObjectComponent::hostMoveSync() {
    if (!m_state.moveSync) m_state.moveSync = make<KZObjectMoveSync>(*sceneNode());
    return *m_state.moveSync;
}

void KZObjectComponent::ForceSyncMove() {
    if (IsHost) hostMoveSync().ForceSyncMove();
}

void KZObjectComponent::OverrideHostPos(bool isOverride, Vector3 pos) {
    // One position for all objects; with isOverride false pos is ignored and HostPos counts again.
    OverridedHostPos = isOverride ? std::optional(pos) : std::nullopt;
}

void KZObjectComponent::trackHost() {
    if (IsHost) {
        HostPos = transform()->position();
    } else if (FrameClock::CurTime > m_state.lastDistanceReport + distanceReportInterval) {
        // After a report at 10.0 the next one comes in the first frame later than 10.5. The time
        // is stored before the call, so a failing script has to wait as long.
        m_state.lastDistanceReport = FrameClock::CurTime;
        callTable("SetDistToHost",
                  KZOmbraHelper::GetMagnitudeH(transform()->position() - OverridedHostPos.value_or(HostPos)));
    }
}

void KZObjectComponent::ClearStaticState() {
    EnableHudText = true;
    HostPos = {};
    OverridedHostPos.reset();
    isQuiting = false;
}

// ---- Its life

void KZObjectComponent::OnEnable() { callTable("OnMoveStyleChange", moveStyle(), moveStyle()); }
void KZObjectComponent::OnApplicationQuit() { isQuiting = true; }

// Any step may destroy the object, and one that fails must not keep the others from running.
void KZObjectComponent::Update() {
    const auto step = [this](auto work) {
        if (!hasLeft()) guarded("KZObjectComponent", work);
    };
    step([this] { tickTimers(); });
    step([this] { trackRegion(); });
    step([this] { m_state.behaviors.tick(FrameClock::DeltaTime); });
    step([this] { trackHost(); });
    // sayFarewell drops the mover, so it is looked at only after the steps before have run.
    if (m_state.grassMove && m_state.grassMove->enabled)
        step([this] { m_state.grassMove->Update(transform()->position()); });
    if (IsHost) step([this] { MapEditor::RegionEffect::HitAt(transform()->position()); });
    // Last, so that the copy holds what timers and behaviours did in this frame.
    step([this] { copyPose(); });
}

// Not in OnDestroy: an object that was never active may have a table and behaviours too.
void KZObjectComponent::sayFarewell() {
    if (hasLeft()) return;
    AbstractColliderComponent::sayFarewell();
    // When the application quits no callbacks run; the behaviours are discarded below instead.
    if (!isQuiting) ClearAllBehavior();
    // Also takes what the callbacks of ClearAllBehavior have added.
    m_state.behaviors.discard();
    // Dropped after those callbacks, which may still call the table.
    m_state.table = {};
    if (m_state.timers) m_state.timers->Clear();
    // Takes the mover from the manager before it is dropped.
    DisableInteractiveGrassMove();
    m_state.grassMove = nullptr;
}
