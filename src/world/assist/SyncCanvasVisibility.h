#pragma once

#include "engine/RectTransform.h"
#include "engine/ui/CanvasUpdateRegistry.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine {
class CanvasGroup;
}

namespace OmbraAssist {

// Fades the canvas group of its node out while the middle of a target is off the screen, or outside of one of
// the masks above the target: for a badge that is drawn elsewhere than the entry of a list that it belongs
// to.
class SyncCanvasVisibility final : public OmbraEngine::EventSystems::UIBehaviour,
                                   public OmbraEngine::ICanvasElement {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::RectTransform> Target; // the masks of a new one count from the next Refresh on
    float AlphaTweenSpeed = 2;               // a second
    bool HideWhenTargetDeactive = false;

    void Refresh();
    void SetToDestValue(); // at once
    void Rebuild(OmbraEngine::CanvasUpdate) override {}

    void OnEnable() override { Refresh(); }
    void LateUpdate() override;

private:
    struct Known {
        Weak<OmbraEngine::Canvas> canvas;
        Weak<OmbraEngine::CanvasGroup> group;
        std::vector<Weak<OmbraEngine::RectTransform>> masks;
        bool hasWarned = false;
    };

    void onCanvasChanged() override { Refresh(); }
    void onParentChanged() override;
    void findCanvas();
    void fadeBy(float step);
    bool isTargetVisible() const;

    NotCopied<Known> m_known;
};

} // namespace OmbraAssist
