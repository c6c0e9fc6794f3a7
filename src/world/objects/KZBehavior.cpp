#include "world/objects/KZBehavior.h"

#include "engine/Log.h"
#include "host/lua/Callback.h"
#include "util/object/ReleaseLater.h"

constinit TypeInfo KZBehavior::Type{describe<KZBehavior, Object>("KZBehavior")};

void KZBehavior::setKZObj(KZObjectComponent* owner) {
    if (m_isRetired) return;
    m_KZObj = owner;
    onOwnerChange();
}

void KZBehavior::SetOnFinishCallback(LuaRegistryRef onFinish) {
    if (!m_isRetired) m_onFinish = std::move(onFinish);
}

void KZBehavior::CallOnFinishCallback(BehaviorFinishState finishState) {
    LuaInterface::callBack(std::exchange(m_onFinish, {}), finishState);
}

// It is over before anybody hears of it: OnRemoved may call a script too.
void KZBehavior::end(BehaviorFinishState finishState, bool replace) {
    if (!std::exchange(m_valid, false)) return;
    const LuaRegistryRef callback = std::exchange(m_onFinish, {});
    OmbraEngine::guarded(type().fullName, [&] { OnRemoved(replace); });
    LuaInterface::callBack(callback, finishState);
}

void KZBehavior::retire() {
    releaseLater(this); // it may be in the middle of its Tick
    setKZObj(nullptr);
    m_valid = false;
    m_isRetired = true;
    ClearOnFinishCallback();
}
