#pragma once

#include "engine/EngineObject.h"

#include <array>

namespace OmbraEngine {

enum class AvatarIKGoal { LeftFoot, RightFoot, LeftHand, RightHand };
enum class AvatarIKHint { LeftKnee, RightKnee, LeftElbow, RightElbow };
enum class AvatarTarget { Root, Body, LeftFoot, RightFoot, LeftHand, RightHand };
enum class AnimatorRecorderMode { Offline, Playback, Record };

// Says which bones a model has. Here it is only a type: no model is a humanoid.
class Avatar final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

struct TargetMatchingWeights {
    static TypeInfo Type;
    Vector3 position;
    float rotation = 0;
};

// What an animator is told about root motion, inverse kinematics, looking, matching and recording. All of it
// is only recorded, and moves nothing.
struct AnimatorRig {
    struct Goal {
        Vector3 position;
        Quaternion rotation = Quaternion::identity();
        float positionWeight = 0, rotationWeight = 0;
    };
    Goal& goal(AvatarIKGoal which); // a number of none is an exception
    Goal& hint(AvatarIKHint which);

    Vector3 rootPosition, bodyPosition, targetPosition, lookAtPosition;
    Quaternion rootRotation = Quaternion::identity(), bodyRotation = Quaternion::identity();
    Quaternion targetRotation = Quaternion::identity();
    bool linearVelocityBlending = false, stabilizeFeet = false, layersAffectMassCenter = false;
    float feetPivotActive = 1;

    AnimatorRecorderMode recorderMode = AnimatorRecorderMode::Offline;
    float playbackTime = 0, recorderStartTime = 0, recorderStopTime = 0;

private:
    std::array<Goal, 4> m_goals, m_hints;
};

} // namespace OmbraEngine
