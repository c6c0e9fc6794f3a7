#pragma once

#include "engine/RectTransform.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine::UI {

// What layout elements, groups and fitters have in common: they have the layout rebuilt whenever they come,
// go or change.
class LayoutBehaviour : public EventSystems::UIBehaviour {
public:
    void OnEnable() override { setDirty(); }
    void OnDisable() override;

protected:
    bool needsRectangle() const override { return true; }
    void onBeforeParentChanged() override { setDirty(); }
    void onParentChanged() override { setDirty(); }
    void onAnimated() override { setDirty(); }

    void setDirty();
    void setDirtyAfterResize(); // unless the layout itself did it

    template <class V> bool set(V& member, std::type_identity_t<V> value) {
        if (member == value) return false;
        member = std::move(value);
        setDirty();
        return true;
    }
};

} // namespace OmbraEngine::UI
