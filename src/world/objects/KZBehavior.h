#pragma once

#include "world/objects/KZObjectComponent.h"

enum class BehaviorFinishState { Cancel, Success, Clear };

// Moves or turns one object over several frames. A script adds it to the object, then gives it its data, and
// hears once how it ended. Out of the object's list it stays invalid, has no owner, and ignores its data.
class KZBehavior : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using LuaRegistryRef = LuaInterface::LuaRegistryRef;
    using Vector3 = OmbraEngine::Vector3;

    BehaviorType behaviorType() const { return m_Type; }
    KZObjectComponent* KZObj() const { return m_KZObj.get(); }
    void setKZObj(KZObjectComponent* owner);
    bool IsValid() const { return m_valid; }
    void setIsValid(bool valid) { m_valid = valid && !m_isRetired; }

    const LuaRegistryRef& OnFinish() const { return m_onFinish; }
    void SetOnFinishCallback(LuaRegistryRef onFinish);
    void ClearOnFinishCallback() { m_onFinish = {}; }
    void CallOnFinishCallback(BehaviorFinishState finishState); // and forgets it

    virtual bool Tick(float dt) = 0; // true when it is done
    virtual void OnAdded(bool /*replace*/) {}
    virtual void OnRemoved(bool /*replace*/) {}
    virtual void OnAnimationModelChange() {}

protected:
    explicit KZBehavior(BehaviorType type) : m_Type(type) {}
    virtual void onOwnerChange() {}

private:
    friend class BehaviorList;
    void end(BehaviorFinishState finishState, bool replace);
    void retire();

    Weak<KZObjectComponent> m_KZObj;
    const BehaviorType m_Type;
    bool m_valid = true, m_isRetired = false;
    LuaRegistryRef m_onFinish;
};
