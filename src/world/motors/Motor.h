#pragma once

#include "engine/Transform.h"
#include "world/motors/FlightBehaviour.h"

// Carries its node to one destination in the world. There its children get the message "Stop", and then the
// callback is called.
class Motor : public FlightBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // A node is followed for as long as it exists.
    void Fly(Vector3 from, OmbraEngine::Transform* dest, float duration, LuaRegistryRef onArrive);
    void Fly(Vector3 from, Vector3 destPos, float duration, LuaRegistryRef onArrive);
    Vector3 GetDestPos();

    void Update() override;

protected:
    virtual void OnParamReady() {}
    virtual void OnMove(float normalizedDeltaTime, float normalizedTime) = 0; // only when time has passed
    virtual void OnFinishMove() {}

    void aim(Vector3 from, Vector3 destPos, float duration); // leaves the callback alone
    Vector3 from() const { return m_course.from; }
    void letGo() override { m_course.onArrive = {}; }

private:
    bool stopChildren();

    struct Course {
        Vector3 from, lastDestPos;
        Weak<OmbraEngine::Transform> dest;
        LuaRegistryRef onArrive;
    };
    NotCopied<Course> m_course;
};
