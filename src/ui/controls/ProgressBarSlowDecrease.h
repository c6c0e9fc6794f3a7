#pragma once

#include "ui/controls/Slider.h"

// A bar of two sliders. When the one in front falls, the one behind stays for a moment, and then slides after
// it. Without both it does nothing.
class ProgressBarSlowDecrease final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::UI::Slider> foreground, background;
    float delay = 0.5f;    // seconds
    float velocity = 0.1f; // of the slider's units a second

    void SetDecreaseFinish(); // the background is there at once

    void Start() override;
    void Update() override;

private:
    float m_cachedAmount = 0;            // the foreground in the frame before
    std::optional<double> m_triggerTime; // when it fell
    bool m_inDecresing = false;
};
