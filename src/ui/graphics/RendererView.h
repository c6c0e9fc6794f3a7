#pragma once

#include "engine/RectTransform.h"
#include "engine/ui/CanvasUpdateRegistry.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine {
class CanvasGroup;
class Renderer;
} // namespace OmbraEngine

namespace OmbraEngine::UI {

// Makes the renderers on and below its node behave like graphics: they are drawn just above their canvas,
// vanish with its group, and are told in "_ClipRange" what the masks above leave to see. It knows those that
// were there at the last Refresh. One that leaves gets back what the view has hidden.
class RendererView final : public EventSystems::UIBehaviour, public ICanvasElement {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    int RelativeSortingOrder = 0; // counts from the next refresh on
    int GetSortingOrder();        // throws without a canvas

    Canvas* canvas();
    CanvasGroup* canvasGroup(); // that on the canvas's node

    bool visible() const { return m_visible; }
    void setVisible(bool visible);

    void Refresh();
    void Rebuild(CanvasUpdate stage) override;

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    void onCanvasChanged() override;
    void onParentChanged() override { onCanvasChanged(); }

    void findCanvas();
    void findMasks();
    void refreshAnew();
    template <class Change> void forEachRenderer(Change change);
    bool isShown();
    void show(bool isShown);
    void giveBackLeavers();
    void refreshSorting();
    void refreshClipping();
    Rect GetMaskRect() const; // in fractions of the camera's view; without a camera, in the world

    bool m_visible = true;

    struct Member {
        Weak<Renderer> renderer;
        std::optional<bool> isShown = {}; // as it was told last
    };
    struct Known {
        Weak<Canvas> canvas;
        Weak<CanvasGroup> group;
        std::vector<Member> renderers;
        std::vector<Weak<RectTransform>> masks;

        // What the renderers were given last. None: they get it in any case.
        std::optional<int> order;
        std::optional<Rect> clip;
    };
    NotCopied<Known> m_known;
};

} // namespace OmbraEngine::UI
