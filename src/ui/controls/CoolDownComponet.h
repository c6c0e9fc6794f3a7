#pragma once

#include "ui/graphics/Image.h"

class KZTimeManager;

// Shows one of the game's cool-downs as the radial fill of the image on its node, and greys a graphic for as
// long as it runs.
class CoolDownComponet final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static inline const KZTimeManager& (*timeManager)() = nullptr; // the running game's; handed over at start

    int CDIndex = 0;
    bool IsForward = true; // the image empties; otherwise it fills
    Weak<OmbraEngine::UI::Graphic> GrayGraphic;

    void Reload(); // looks for the image again
    void Refresh();

    void OnEnable() override { Reload(); }
    void Start() override { Reload(); }
    void Update() override { Refresh(); }

private:
    Weak<OmbraEngine::UI::Image> m_image;
};
