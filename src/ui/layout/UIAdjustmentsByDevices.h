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
// two opposite ones shrink it. When its canvas or the screen changes, it is adjusted anew from where scripts
// have moved it. Disabled, it goes home: to where it lay when it was enabled.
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

    void OnEnable() override { adjust(); }
    void Start() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct Place {
        OmbraEngine::Vector2 position, size;
    };

    bool needsRectangle() const override { return true; }
    void onParentChanged() override { onCanvasChanged(); }
    void onCanvasChanged() override;
    void onCanvasScaleChanged() override { onCanvasChanged(); }

    void adjust();
    Place shift() const; // for this canvas, screen and phone

    // A clone has both too, and so finds its way back.
    std::optional<Place> m_home; // none while a canvas of its own fills the screen
    Place m_shift;               // what the last adjustment has added

    struct Surroundings {
        float canvasScale = 0; // at the last adjustment; 0: without a canvas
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
