#pragma once

#include "engine/SceneNode.h"
#include "environment/grass/InteractiveGrassMove.h"
#include "environment/regions/RegionList.h"
#include "host/lua/KZTimerList.h"
#include "host/scene/AbstractColliderComponent.h"
#include "world/KZObjectMoveStyle.h"
#include "world/objects/BehaviorList.h"
#include "world/objects/GroundTilt.h"
#include "world/objects/KZObjectMoveSync.h"

class HUDTextItem;
class KZPateTextComponent;

// Ties a character, or anything else that scripts move, to its Lua table. In every frame it runs the object's
// timers and behaviours, and tells the table what happened by calling its methods. Without a table it calls
// nothing. The host is the player's own character.
class KZObjectComponent final : public AbstractColliderComponent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using LuaRegistryRef = LuaInterface::LuaRegistryRef;
    using SceneNode = OmbraEngine::SceneNode;
    using Vector3 = OmbraEngine::Vector3;

    bool IsHost = false;
    bool LogMove = false; // the playback of its moves warns of what it meets
    float SwimHeight = 1;

    // ---- The Lua table
    void InitObjRef(LuaRegistryRef ObjRef, bool is_host); // a second time it complains, and links anew
    int GetLuaKZObjectRef() const;                        // LUA_NOREF without one
    void OnClick() override { OnClickEx(0); }
    void OnClickEx(int clickType) override;
    int GetCursorID();
    float GetModelRadius();
    void OnJumpingChang(bool isJumping);
    KZObjectMoveStyle moveStyle() const { return m_state.moveStyle; }
    void setMoveStyle(KZObjectMoveStyle style); // the table hears of it first

    // ---- The pose. The scripts' job may use both getters: it gets copies from the last update.
    Vector3 GetLocalPosThreadSafe();
    Vector3 GetLocalForwardThreadSafe();
    void SetLocalPos(Vector3 localPos);
    void SetLocalForward(Vector3 localForward);
    void SetDirection(Vector3 dir); // in its parent's space; then it is tilted

    // ---- The tilt of a four-footed body
    bool IsFourfeet = false;
    float m_feetGap = 0.2f, m_maxUpAdjustHeight = 1.5f;
    void AdjustDirectionBySupportPlane();
    void StopAdjustDirectionBySupportPlane() { m_state.tilt = {}; }

    // ---- Behaviours
    void AddBehavior(const Ref<KZBehavior>& behavior);
    KZBehavior* GetBehavior(BehaviorType type) const { return m_state.behaviors.find(type); }
    void RemoveBehavior(BehaviorType type) { m_state.behaviors.remove(type); }
    void ClearAllBehavior();

    // ---- The model, and the texts over its head
    static inline bool EnableHudText = true;
    SceneNode* GetAnimationObj() const { return m_animationObj.get(); }
    void SetAnimationObj(SceneNode* obj);
    void SetHudTextString(const HUDTextItem* item);
    void HoldHudOnCurPos();

    // ---- Timers
    int AddTimer(float ttl, bool bOnce, LuaRegistryRef cb, LuaRegistryRef cbparam);
    void RemoveTimer(int id);
    void ResetTimer(int id);

    // ---- The map: rectangles in x and z of the world, and the grass that it bends
    void AddRegion(int id, float l, float t, float r, float b);
    void ClearRegions() { m_state.regions.reset(); }
    InteractiveGrassMove& GetInteractiveGrassMove(); // made when first asked for
    void EnableInteractiveGrassMove();
    void DisableInteractiveGrassMove();

    // ---- The host. All others hear twice a second how far they are from it, or from the overriding place.
    KZObjectMoveSync& hostMoveSync(); // made when first asked for
    void ForceSyncMove();             // of the host only
    static void OverrideHostPos(bool isOverride, Vector3 pos);
    static void ClearStaticState();

    void OnEnable() override;
    void Update() override;
    void OnApplicationQuit() override;

private:
    template <class... A> double callTable(const char* method, const A&... arguments);
    void tickTimers();
    void trackRegion();
    void trackHost();
    void copyPose();
    void anchorHudText(SceneNode& branch);
    void sayFarewell() override;

    // What every frame looks at comes first.
    struct State {
        std::unique_ptr<KZTimerList> timers; // stays to the end: a timer may destroy its object
        std::unique_ptr<RegionList> regions;
        Ref<InteractiveGrassMove> grassMove;
        double lastDistanceReport = -1000;
        Vector3 localPosition;
        OmbraEngine::Quaternion localRotation = OmbraEngine::Quaternion::identity();
        KZObjectMoveStyle moveStyle = KZObjectMoveStyle::OnGround;
        GroundTilt tilt;
        BehaviorList behaviors;
        LuaRegistryRef table;
        Ref<KZObjectMoveSync> moveSync;
    };
    NotCopied<State> m_state;
    Weak<SceneNode> m_animationObj;
    Weak<KZPateTextComponent> m_ptc;
};
