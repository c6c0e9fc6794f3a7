#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraEngine::UI {
class Slider;
class Text;
} // namespace OmbraEngine::UI

// Shows what the update does, and how far it has come. The background repeats both lines.
class UIPanelUpdate final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    Weak<OmbraEngine::SceneNode> sub_groupAll;
    Weak<OmbraEngine::UI::Slider> sub_progress;
    Weak<OmbraEngine::UI::Text> sub_statusText, sub_progressText;

    void showStatus(const std::string& status);
    void showProgress(double fraction, const std::string& amounts = {});
    void showSizes(std::int64_t finished,
                   std::int64_t total); // the fraction that they are, and "1.00 KB/3.00 KB"
    void showShareOf(double fraction, std::int64_t total); // the same; no amounts without a total

    void Awake() override;
};
