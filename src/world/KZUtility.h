#pragma once

#include "util/math/Vector.h"
#include "world/KZObjectMoveStyle.h"

#include <cstdint>

namespace OmbraEngine {
class SceneNode;
}

// What all that moves over the ground has in common. Horizontal is x and z.
class KZUtility {
public:
    using Vector3 = OmbraEngine::Vector3;
    static TypeInfo Type;
    KZUtility() = delete;

    // Set by the scripts, and kept when the game starts anew.
    static inline int ClickRaycastMask = 0;
    static inline int ClickGroundRaycastMask = 0;
    static inline int SupportPlaneRaycastMask = 0; // all that can carry an object
    static inline int SupportPlaneWaterRaycastMask = 0;
    static inline int SupportPlaneNonWaterRaycastMask = 0;
    static inline float ignoreHeight = 1;        // the highest step
    static inline float climbAngle = 0.7853982f; // the steepest slope, in radians

    static constexpr float FloatError = 0.001f, c_seaLevel = 0;

    // ---- The ground that colliders make (Ground.cpp)

    struct Step {
        bool allowed; // the object may take `dest`
        Vector3 dest;
        KZObjectMoveStyle resultState;
    };
    // One step that keeps to the ground: it climbs, steps down, swims so deep below a water's surface, or
    // takes `offGroundStyle` where the ground falls away.
    static Step TryMove(Vector3 curPos, Vector3 move, KZObjectMoveStyle curState,
                        KZObjectMoveStyle offGroundStyle, float swimHeight);
    static bool IsOffGroundMoveStyle(KZObjectMoveStyle style) {
        return style == KZObjectMoveStyle::InSky || style == KZObjectMoveStyle::Jump;
    }

    // The height of the ground below `pos`, or else above it. It is -1 where there is none or it lies lower,
    // and 0 for a `pos` below sea level.
    static float GetSupportPlaneGlobalHeight(Vector3 pos);
    static float GetSupportPlaneHeight(const OmbraEngine::SceneNode* referenceObj, Vector3 localPos);
    static float GetTerrainHeight(Vector3 vPos, float fRadius); // 0 without terrain

    // ---- Where the map lets one walk (Walks.cpp). The ends of a walk aren't tested.

    // `stoppoint` follows the last place that passed. A wide walk also needs the cells on either side.
    static bool CheckLinePointAvailableRaw(Vector3 vStart, Vector3 vEnd, Vector3& stoppoint, bool bWideMode);
    static bool CheckLinePointAvailable(Vector3 vStart, Vector3 vEnd, Vector3& stoppoint) {
        return CheckLinePointAvailableRaw(vStart, vEnd, stoppoint, true);
    }
    static bool CheckLinePointAvailableInThinMode(Vector3 vStart, Vector3 vEnd, Vector3& stoppoint) {
        return CheckLinePointAvailableRaw(vStart, vEnd, stoppoint, false);
    }
    static bool CheckArcPointAvailable(Vector3 vStart, Vector3 vEnd, Vector3 vAxis);
    static bool CheckLineCrossTerrainHeightMap(Vector3 posFrom, Vector3 posTo); // it dips below the ground

    // ---- Numbers as move commands carry them. A direction is an angle from +x towards +z.

    static std::uint16_t CompressDirH2(float x, float z);
    static Vector3 DecompressDirH2(std::uint16_t nDir);
    static std::uint8_t CompressDirH(float x, float z);
    static Vector3 DecompressDirH(std::uint8_t byDir);
    static Vector3 DecompressDir(std::uint16_t dir0, std::uint16_t dir1); // dir1: down from +y
    static std::int16_t FLOATTOFIX8(float x);
    static float FIX8TOFLOAT(std::int16_t x) { return x / 256.0f; }

    // ---- Directions and approaches

    static Vector3 DistH(Vector3 vFrom, Vector3 vTo) { return {vTo.x - vFrom.x, 0, vTo.z - vFrom.z}; }
    static Vector3 DirH(Vector3 vFrom, Vector3 vTo, Vector3 vDef = {}); // vDef: when there is no direction
    static double GetTime();                                            // seconds since the system started

    // The value `deltaTime` after the start of a move that would take `totalTime` at its first speed, but
    // slows down evenly over its last `decelerateTime`.
    static float SmoothMove(float from, float to, float deltaTime, float totalTime, float decelerateTime);
    static float SmoothTurn(float fromAngle, float toAngle, float deltaTime, float totalTime,
                            float decelerateTime);

    // Heading and slope change each by itself. A zero vector gives the other's direction.
    static Vector3 LerpDir(Vector3 a, Vector3 b, float t);
    static Vector3 SmoothLerpDir(Vector3 a, Vector3 b, float deltaTime, float totalTime,
                                 float decelerateTime);
};
