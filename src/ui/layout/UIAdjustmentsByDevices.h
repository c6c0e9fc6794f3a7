#pragma once

#include "engine/RectTransform.h"
#include "engine/Screen.h"
#include "engine/ScriptBehaviour.h"
#include "engine/UIListener.h"
#include "ui/layout/DeviceConfig.h"
#include "util/Signal.h"
#include "util/object/OwnRef.h"

class GlobalEventHandler;

// Keeps its rectangle clear of the notches and round corners of the phone. One side that reacts moves it,
// two opposite ones shrink it. Each adjustment starts from where it lay when it was enabled, or where a
// script has moved it by the time that its canvas or the size of the screen changed.
class UIAdjustmentsByDevices final : public OmbraEngine::ScriptBehaviour, public OmbraEngine::UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // How one side reacts.
    struct OffsetSetting final : Object {
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }
        static std::span<const Field> fields();

        bool bEnabled = false;
        bool bCorner = false, bEdge = false;    // which of the device's values count: the larger one wins
        float cornerFactor = 1, edgeFactor = 1; // one below 0 turns the direction round

        float offsetFor(DeviceConfig::EdgeConfig hidden) const;
    };

    // Null: that side doesn't react.
    OwnRef<OffsetSetting> LeftSetting = make<OffsetSetting>();
    OwnRef<OffsetSetting> RightSetting = make<OffsetSetting>();
    OwnRef<OffsetSetting> TopSetting = make<OffsetSetting>();
    OwnRef<OffsetSetting> BottomSetting = make<OffsetSetting>();
    bool HSymmetric = false; // left and right both take the larger of the two
    bool ForceUpdateCanvases = false;
    static inline bool DefaultForceUpdateCanvases = true;

    // They name the device, which is "normal" at first: one that hides nothing. An entry that was read stays
    // in use until Simulate, which reads anew and adjusts all components; its orientation 0 is the screen's.
    static void SetupDevice(std::string device, int screenWidth, int screenHeight);
    static void SetupDeviceWithConfigXML(std::string device, std::string xml); // empty: the file
    static void Simulate(std::string device, OmbraEngine::ScreenOrientation orientation);

    void OnEnable() override;
    void Start() override;
    void OnDisable() override { putBack(); }
    void OnDestroy() override;

private:
    struct Offsets {
        std::optional<float> left, right, top, bottom; // in units of the canvas, of the sides that react
    };

    struct Place {
        OmbraEngine::Vector2 position, size;
    };

    bool needsRectangle() const override { return true; }
    void onParentChanged() override;
    void onCanvasChanged() override;
    void onCanvasScaleChanged() override { onCanvasChanged(); }

    float canvasScale() const; // 0: it stands in no canvas
    Place place() const;
    void capture();
    void takeMoves();
    void putBack();
    void readOrientation();
    void adjust();
    Offsets offsets() const;

    OmbraEngine::ScreenOrientation m_orientation{};
    Place m_own;               // without an adjustment
    Place m_adjusted;          // as the last one left it
    bool m_isAdjusted = false; // also in a clone, which so finds its way back

    struct Surroundings {
        float canvasScale = 0; // when it adjusted last
        Weak<GlobalEventHandler> screen;
        Signal<>::Id toResolution = 0, toOrientation = 0;
    };
    NotCopied<Surroundings> m_around;
};

// Windows may carry it. It does nothing.
class UIAdjustmentsByLocale final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};
