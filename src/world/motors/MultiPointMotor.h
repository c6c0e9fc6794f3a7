#pragma once

#include "effects/EffectLife.h"
#include "world/motors/FlightBehaviour.h"

class FxMotorController;

// Carries an effect through several points at an even pace, and tells the effect's FxMotorController how far
// it has come. Its local positions are places in the space of a reference node, or of the world.
class MultiPointMotor final : public FlightBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    struct Point {
        Vector3 position;                       // taken from the node at the start, if there is one
        Weak<OmbraEngine::Transform> node = {}; // followed for as long as it exists
    };
    struct Flight {
        EffectLife effect;
        Weak<OmbraEngine::SceneNode> referenceObj;
        Vector3 from;
        std::vector<Point> points;
        float stopDistance = 0; // short of the last point, but at most half of the last leg
        float duration = 0, stayTime = 0;

        // At each point, with its number from 1; at the end, before the effect is stopped; after the stay.
        LuaRegistryRef onArrivePoint, onFinish, onCleanup;
    };
    void Fly(Flight flight); // one without points logs an error, and ends in the next frame

    void Update() override;

private:
    Vector3 placeOf(std::size_t point) const;
    float planArrivals(); // gives the length of the way
    void updateFixedRadius();
    bool passPoints(float normalizedTime);
    bool move(float normalizedDeltaTime, float normalizedTime);
    bool finish();
    void cleanUp();
    FxMotorController* controller() const;
    void letGo() override { m_run = Run(); }

    struct Run : Flight {
        std::vector<float> arrivals; // as shares of the duration
        std::size_t nextPoint = 0;
        float fixedRadius = 0; // that it keeps from the next point
        bool isCleaned = false;
    };
    NotCopied<Run> m_run;
};
