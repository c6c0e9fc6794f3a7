/*
 * Declares a component that lets others follow a rectangle through an event. Size changes are
 * passed on at once, movements when the next update notices them.
 */
#pragma once

#include "engine/RectTransform.h"
#include "host/events/CustomOmbraEvent.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine {
class Canvas;
}

namespace OmbraEngine::UI {

// Tells when its rectangle has another size, or lies elsewhere in its outermost canvas.
class RectContent final : public EventSystems::UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using RectContentChangedEvent =
        OmbraEngineEx::Events::NamedEvent<"OmbraEngine.UI.RectContent+RectContentChangedEvent">;
    OmbraEngineEx::Events::OwnEvent<RectContentChangedEvent> onChanged;

    Canvas* canvas();

    void OnEnable() override;
    void Update() override;

private:
    // Leaves the remembered corners alone, so the next update may tell of the same change once
    // more.
    void onSizeChanged() override { onChanged->Invoke(); }
    void onParentChanged() override { findCanvas(); }
    void onCanvasChanged() override { findCanvas(); }
    void findCanvas();

    // Empty once the canvas is gone, upon which canvas() searches again.
    Weak<Canvas> m_canvas;
    struct Told {
        RectTransform::Corners corners; // in the canvas
    };
    NotCopied<Told> m_last;
};

} // namespace OmbraEngine::UI
