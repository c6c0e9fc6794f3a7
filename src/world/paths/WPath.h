#pragma once

#include "util/math/Vector.h"
#include "util/object/Weak.h"
#include "world/paths/WEventBase.h"

#include <vector>

namespace WDE {

// A way through the children of its node, with a speed and a field of view for each place on it. Places are
// fractions of the whole way, and speeds are fractions a second.
class WPath : public WEventBase {
public:
    using Vector3 = OmbraEngine::Vector3;

    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static constexpr float s_defaultFov = 60;
    float mInitSpeed = -1; // at the very start; negative: that of the first segment

    void Awake() override;
    void InitPathPoints(); // reads the children where they now stand in the world
    void CalcData();       // the profiles, from the points
    // A point before the first child. It replaces the one that was added last.
    void AddInitPoint(Vector3 position, Vector3 forward, Vector3 up, float fov);

    // The places on the curve. They throw unless there is one.
    bool hasCurve() const { return m_points.positions.size() >= 2; }
    Vector3 positionAt(float fraction) const;
    Vector3 forwardAt(float fraction) const; // both normalised
    Vector3 upAt(float fraction) const;
    float fovAt(float fraction) const;
    float speedAt(float fraction) const; // always above 0

    // The points.
    std::span<const Vector3> GetPointsPosList() const { return m_points.positions; }
    std::span<const Vector3> GetPointsForwardList() const { return m_points.forwards; }
    std::span<const Vector3> GetPointsUpList() const { return m_points.ups; }
    std::span<const float> GetChange2NextSpeedTimesList() const { return m_points.speedChangeTimes; }
    float GetTime(std::size_t index) const { return m_points.times.at(index); }

    // The profiles, which are empty without a curve.
    std::span<const float> GetPointPercents() const { return m_profiles.fractions; }
    float GetPointPercent(std::size_t index) const { return m_profiles.fractions.at(index); }
    std::span<const Vector3> GetSpeedsList() const { return m_profiles.speeds; } // (fraction, speed, 0)
    std::span<const Vector3> GetSpeedAtPointsList() const { return m_profiles.speedsAtPoints; }
    std::span<const Vector3> GetFovsList() const { return m_profiles.fovs; } // (field of view, 0, 0)

private:
    struct Points {
        std::vector<Vector3> positions, forwards, ups;
        std::vector<float> times, speedChangeTimes, fovs;
        bool read = false, firstWasAdded = false;
    };
    struct Profiles {
        std::vector<float> fractions;
        std::vector<Vector3> speeds, speedsAtPoints, fovs;
        float leastSpeed = 0;
    };

    NotCopied<Points> m_points;
    NotCopied<Profiles> m_profiles;
};

} // namespace WDE
