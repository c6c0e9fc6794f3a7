#pragma once

#include "engine/gui/GUIBehaviour.h"
#include "ui/views/ModelView.h"

namespace OmbraEngine::UI {

// A debug panel on which the framing of a model view is tuned, and copied for a script's table.
class ModelViewConfigModel final : public GUIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<ModelView> outter;
    std::optional<float> anchorX; // of its top left corner; none: a quarter of the way across the screen
    float anchorY = 100;
    bool preview = false;
    float textureMuti = 1;     // the size of the preview
    float sensitivityMuti = 1; // the length of the sliders
    float sliderValueMuti = 1; // how far those of the offset go

    void OnGUI() override;

private:
    void setAnchorX(float x) { anchorX = x; }
    Rect place(float x, float y, float width = 100, float height = 30) const;
    float slider(float x, float y, float width, float value, float least, float most) const;
    void drawSettings(const ModelView& view);
    void drawFraming(ModelView& view) const;
};

} // namespace OmbraEngine::UI
