#pragma once

#include "engine/Component.h"
#include "engine/ui/IRaycastFilter.h"

namespace OmbraEngine {

// Fades and locks all that is on and below its node. Groups add up, down from one that ignores those above.
class CanvasGroup final : public Component, public IRaycastFilter {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct Effect {
        float alpha = 1;
        bool interactable = true, blocksRaycasts = true;
    };
    static Effect effectOn(const SceneNode& node); // of all groups that count there

    float alpha() const { return m_effect.alpha; }
    void setAlpha(float alpha) { set(m_effect.alpha, alpha); }
    bool interactable() const { return m_effect.interactable; }
    void setInteractable(bool interactable) { set(m_effect.interactable, interactable); }
    bool blocksRaycasts() const { return m_effect.blocksRaycasts; }
    void setBlocksRaycasts(bool blocks) { set(m_effect.blocksRaycasts, blocks); }
    bool ignoreParentGroups() const { return m_ignoreParentGroups; }
    void setIgnoreParentGroups(bool ignores) { set(m_ignoreParentGroups, ignores); }

    bool TestRaycastLocation(Vector2, Camera*) override { return blocksRaycasts(); }

    void OnEnable() override { tellBelow(); }
    void OnDisable() override { tellBelow(); }

private:
    template <class V> void set(V& member, V value) {
        if (std::exchange(member, value) != value) tellBelow();
    }
    void tellBelow() const;

    Effect m_effect;
    bool m_ignoreParentGroups = false;
};

} // namespace OmbraEngine
