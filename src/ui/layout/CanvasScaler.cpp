/*
 * Works out a scale factor and a number of pixels per unit for a root canvas, and hands them over
 * when they change. Each update goes from scaleOf(), which picks the rule for the render mode and
 * the scale mode, to give(), which compares the result with m_given. The rotator works beside it:
 * it swaps the sides of the scaler's reference resolution, which a later update of the scaler then
 * reads.
 */
#include "ui/layout/CanvasScaler.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "ui/layout/LayoutUtility.h"
#include "util/math/Stored.h"

namespace OmbraEngine::UI {

constinit TypeInfo CanvasScaler::Type{
    describe<CanvasScaler, EventSystems::UIBehaviour>("OmbraEngine.UI.CanvasScaler")};
constinit TypeInfo CanvasScalerRotator::Type{
    describe<CanvasScalerRotator, ScriptBehaviour>("OmbraEngine.UI.CanvasScalerRotator")};

std::span<const Field> CanvasScaler::fields() {
    using S = CanvasScaler;
    static constexpr Field all[]{
        stored<&S::uiScaleMode>("uiScaleMode"),
        stored<&S::referencePixelsPerUnit>("referencePixelsPerUnit"),
        stored<&S::scaleFactor>("scaleFactor"),
        stored<&S::referenceResolution>("referenceResolution"),
        stored<&S::screenMatchMode>("screenMatchMode"),
        stored<&S::matchWidthOrHeight>("matchWidthOrHeight"),
        stored<&S::physicalUnit>("physicalUnit"),
        stored<&S::fallbackScreenDPI>("fallbackScreenDPI"),
        stored<&S::defaultSpriteDPI>("defaultSpriteDPI"),
        stored<&S::dynamicPixelsPerUnit>("dynamicPixelsPerUnit"),
    };
    return all;
}

void CanvasScaler::Update() {
    Canvas* canvas = sceneNode()->GetComponent<Canvas>();
    // A canvas nested in another one is left alone.
    if (canvas && canvas->isRootCanvas()) give(*canvas, scaleOf(*canvas));
}

void CanvasScaler::OnDisable() {
    // An empty Scale holds the defaults, a factor of 1 and 100 pixels per unit, so the canvas goes
    // back to those.
    if (Canvas* canvas = sceneNode()->GetComponent<Canvas>()) give(*canvas, {});
}

// What a resolution or a density of 0 comes to is no scale: the last one stays.
void CanvasScaler::give(Canvas& canvas, Scale scale) {
    // The exchange comes last, so a refused value doesn't reach m_given. As m_given starts at the
    // defaults, a first result of 1 and 100 sets nothing on the canvas.
    const auto takes = [](float& given, float value) {
        return value > 0 && std::isfinite(value) && std::exchange(given, value) != value;
    };
    if (takes(m_given.pixelsPerUnit, scale.pixelsPerUnit))
        canvas.setReferencePixelsPerUnit(scale.pixelsPerUnit);
    if (takes(m_given.factor, scale.factor)) canvas.setScaleFactor(scale.factor);
}

CanvasScaler::Scale CanvasScaler::scaleOf(const Canvas& canvas) const {
    if (canvas.renderMode() == RenderMode::WorldSpace) return {dynamicPixelsPerUnit, referencePixelsPerUnit};
    if (uiScaleMode == ScaleMode::ConstantPhysicalSize) return physicalScale();
    return {uiScaleMode == ScaleMode::ScaleWithScreenSize ? factorForScreen() : scaleFactor,
            referencePixelsPerUnit};
}

float CanvasScaler::factorForScreen() const {
    const Screen& screen = Engine::current().screen;
    const float byWidth = float(screen.width) / referenceResolution.x;
    const float byHeight = float(screen.height) / referenceResolution.y;
    if (screenMatchMode == ScreenMatchMode::Expand) return std::fmin(byWidth, byHeight);
    if (screenMatchMode == ScreenMatchMode::Shrink) return std::fmax(byWidth, byHeight);
    // A weighted geometric mean: if the screen is 2 times the reference width and 0.5 times its
    // height, a weight of 0.5 gives 1, where a plain average would give 1.25.
    const float weight = clamp01(matchWidthOrHeight); // of their logarithms
    return float(std::pow(double(byWidth), 1 - weight) * std::pow(double(byHeight), weight));
}

CanvasScaler::Scale CanvasScaler::physicalScale() const {
    // In the order of PhysicalUnit, which is the index: a reordered enum needs a reordered table.
    constexpr float unitsInAnInch[]{2.54f, 25.4f, 1, 72, 6};
    const auto unit = std::size_t(physicalUnit);
    // A stored number outside the enum counts as inches.
    const float units = unit < std::size(unitsInAnInch) ? unitsInAnInch[unit] : 1;
    const float dpi = Engine::current().screen.dpi;
    // With points at 96 dpi the factor is 96 / 72 = 1.33, and 100 pixels per unit become 100 * 72
    // / 96 = 75 at a sprite density of 96.
    return {(dpi > 0 ? dpi : fallbackScreenDPI) / units, referencePixelsPerUnit * units / defaultSpriteDPI};
}

void CanvasScalerRotator::Update() {
    CanvasScaler* scaler = sceneNode()->GetComponent<CanvasScaler>();
    if (!scaler) return;
    Vector2& resolution = scaler->referenceResolution;
    // 800x600 becomes 600x800 once the screen is no longer wide, and is turned back when it is.
    // With equal sides the swap changes nothing.
    if ((resolution.x > resolution.y) != LayoutUtility::isScreenWide()) std::swap(resolution.x, resolution.y);
}

} // namespace OmbraEngine::UI
