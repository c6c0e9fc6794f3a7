/*
 * Zooms by keeping a distance that the wheel changes between two limits, and putting the camera
 * that far out on the line given by the view's offset.
 */
#include "ui/views/ModelViewEnhance.h"

#include "engine/Engine.h"
#include "ui/views/ModelView.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo ModelViewEnhance::Type{
    describe<ModelViewEnhance, ScriptBehaviour>("OmbraEngine.UI.ModelViewEnhance")};

std::span<const Field> ModelViewEnhance::fields() {
    static constexpr Field all[]{
        stored<&ModelViewEnhance::MaxCarmeraDistance>("MaxCarmeraDistance"),
        stored<&ModelViewEnhance::MinCarmeraDistance>("MinCarmeraDistance"),
    };
    return all;
}

void ModelViewEnhance::LateUpdate() {
    const float wheel = Engine::current().input.GetAxis("Mouse ScrollWheel");
    if (wheel == 0) return;
    const ModelView* view = sceneNode()->GetComponent<ModelView>();
    if (!view || !view->viewCamera()) return;
    const float wanted = m_currentDistance - 3 * wheel;
    // From 2.3 a wheel value of 0.1 leads to 2.0, while -0.1 would lead to 2.6 and is held at 2.3.
    m_currentDistance =
        wanted < MinCarmeraDistance ? MinCarmeraDistance : std::min(wanted, MaxCarmeraDistance);
    view->viewCamera()->transform()->setLocalPosition(-view->offset().normalized() * m_currentDistance);
}

} // namespace OmbraEngine::UI
