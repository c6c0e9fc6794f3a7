#pragma once

#include "ui/UIBehaviour.h"

namespace OmbraEngine {
class Canvas;
}

namespace OmbraEngine::UI {

// Sets the scale of the root canvas on its node, when it is enabled and in every update.
class CanvasScaler final : public EventSystems::UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class ScaleMode { ConstantPixelSize, ScaleWithScreenSize, ConstantPhysicalSize };
    enum class ScreenMatchMode { MatchWidthOrHeight, Expand, Shrink };
    enum class PhysicalUnit { Centimeters, Millimeters, Inches, Points, Picas };

    ScaleMode uiScaleMode = ScaleMode::ConstantPixelSize;
    float referencePixelsPerUnit = 100;

    float scaleFactor = 1; // at a constant pixel size

    Vector2 referenceResolution{800, 600}; // with the screen
    ScreenMatchMode screenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
    float matchWidthOrHeight = 0; // 0 the width, 1 the height

    PhysicalUnit physicalUnit = PhysicalUnit::Points; // at a constant physical size
    float fallbackScreenDPI = 96, defaultSpriteDPI = 96;

    float dynamicPixelsPerUnit = 1; // of a canvas in the world, whatever the mode

    void OnEnable() override { Update(); }
    void Update() override;
    void OnDisable() override;

private:
    struct Scale {
        float factor = 1, pixelsPerUnit = 100;
    };
    bool needsRectangle() const override { return true; }
    Scale scaleOf(const Canvas& canvas) const;
    float factorForScreen() const;
    Scale physicalScale() const;
    void give(Canvas& canvas, Scale scale);

    Scale m_given; // only a change is passed on: a script may set the canvas itself
};

// Turns the reference resolution of the scaler on its node with the screen.
class CanvasScalerRotator final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void OnEnable() override { Update(); }
    void Update() override;
};

} // namespace OmbraEngine::UI
