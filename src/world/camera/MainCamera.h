#pragma once

#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "host/lua/LuaEvent.h"
#include "host/scene/LayerDef.h"
#include "world/camera/CameraTargetHandlerBase.h"

#include <memory>

// The game's camera: it orbits the host, out of walls and above water, or sees with the host's eyes. For a
// shot a handler takes it over. A distance, angle or step that isn't finite is an exception, and changes
// nothing.
class MainCamera final : public Object {
public:
    using SceneNode = OmbraEngine::SceneNode;
    using Vector3 = OmbraEngine::Vector3;

    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static MainCamera* Instance(); // that of the running game; null between two games
    static void setInstance(MainCamera* camera);

    static constexpr int SupportPlaneRaycastMask =
        1 << OmbraAssist::LayerDef::Building | 1 << OmbraAssist::LayerDef::Terrain;
    static constexpr int WaterPlaneRaycastMask = 1 << OmbraAssist::LayerDef::Water;

    Weak<SceneNode> host;               // whom it follows
    Weak<SceneNode> ControledCamObject; // what it places
    Weak<OmbraEngine::Camera> CurCam;   // the lens; only first person does without
    const Ref<LuaInterface::LuaEvent> LateTickCallbacks = make<LuaInterface::LuaEvent>();

    bool enable = true;
    float maxCameraDistance = 12, minCameraDistance = 1.5f; // these four hold for manual changes
    float maxCameraPitch = 60, minCameraPitch = -60;
    float maxCameraRaw = 180, minCameraRaw = -180; // its heading, counted from the target's
    float targetOffsetAngle = 0;                   // tilts the view upwards
    float maxOffsetAngle = 30;                     // how far it looks down to a target under water
    float sphereCastRadius = 0.5f, collisionTweenSpeed = 1;
    bool cgFollowMode = true; // for the scripts alone
    bool firstPersonMode = false;
    Vector3 firstPersonOffset, firstPersonAngles;

    // ---- The frame

    bool IsWorking() const { return enable && host && ControledCamObject; }
    void LateTick(float dt); // LateTickInner, then the callbacks
    void LateTickInner(float dt);
    float targetDistance() const { return m_targetDistance; } // as far from the pivot as it has got

    // ---- Steering

    void ManualAdjustCamera(std::string_view type, float delta); // "move", "yaw" or "pitch"
    CameraOrbit GetCameraParam() const { return m_orbit; }
    void SetCameraParam(float distance, float yaw, float pitch); // whatever the limits
    bool inManualCameraControl() const { return m_inManualCameraControl; }
    void setInManualCameraControl(bool manual); // a change tells the scripts what was done by hand
    // One step towards that direction, in the next frame without manual control.
    void AutoYaw(Vector3 destDir, float turnSpeed, float turnDecelerateTime);
    void SetTargetHeightOffset(float height, float tweenSpeed); // at once without a speed

    // ---- Shots. While one runs, no other starts; a lock and a flight can be started again.

    void StartForceObserve(SceneNode* from, SceneNode* to, float distance, float yaw, float pitch,
                           float enter, float stay, float exit); // yaw 0 sees `to` from the front
    void StopForceObserve();
    void StartLockCamera(float yaw, float pitch, Vector3 lookAt, float fov);
    void StopLockCamera();
    void StartMoveCamera(SceneNode* wpathObj, SceneNode* from, SceneNode* to);
    void StopMoveCamera();

private:
    struct ManualChanges {
        bool moved = false, yawed = false, pitched = false;
    };
    struct YawRequest {
        float goal, speed, decelerateTime;
    };
    struct Height { // of the pivot above the target
        float offset = 1.02f, goal = 0, speed = 1, remainingTime = -1;
        void advance(float dt);
    };

    template <class Handler> Handler* handler() const { return dynamic_cast<Handler*>(m_handler.get()); }
    void stopHandler();
    void stopHandlerIfFaulty();
    void keepIfFinite(CameraOrbit orbit); // limits and paths may hold any number

    // Placement.cpp
    void placeInFirstPerson();
    void TickInnerWithTargetPosAndAngles(float dt, Vector3 target, Vector3 angles);
    void turn(float dt, float targetHeading);
    void pullIn(float dt, Vector3 pivot, Vector3 direction, float groundHeight);
    void setTargetDistance(float distance);

    CameraOrbit m_orbit;
    bool m_inManualCameraControl = false;
    ManualChanges m_manualChanges;
    std::optional<YawRequest> m_autoYaw;
    Height m_height;
    float m_UnderwaterHeightOffset = 0;
    float m_CollisionTargetOffset = 0; // how much nearer than its distance it stands
    float m_targetDistance = 0;
    std::unique_ptr<CameraTargetHandlerBase> m_handler; // only one that works
};
