#include "ui/layout/UIAdjustmentsByDevices.h"

#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "files/AFileWrapper.h"
#include "host/screen/GlobalEventHandler.h"
#include "util/object/Field.h"

#include <algorithm>

using namespace OmbraEngine;

constinit TypeInfo UIAdjustmentsByDevices::Type{
    describe<UIAdjustmentsByDevices, ScriptBehaviour>("UIAdjustmentsByDevices")};
constinit TypeInfo UIAdjustmentsByDevices::OffsetSetting::Type{
    describe<OffsetSetting, Object>("UIAdjustmentsByDevices+OffsetSetting")};
constinit TypeInfo UIAdjustmentsByLocale::Type{
    describe<UIAdjustmentsByLocale, ScriptBehaviour>("UIAdjustmentsByLocale")};

std::span<const Field> UIAdjustmentsByDevices::fields() {
    using A = UIAdjustmentsByDevices;
    static constexpr Field all[]{
        stored<&A::LeftSetting>("m_leftSetting"), stored<&A::RightSetting>("m_rightSetting"),
        stored<&A::TopSetting>("m_topSetting"),   stored<&A::BottomSetting>("m_bottomSetting"),
        stored<&A::HSymmetric>("m_bHSymmetric"),  stored<&A::ForceUpdateCanvases>("m_forceUpdateCanvases"),
    };
    return all;
}

std::span<const Field> UIAdjustmentsByDevices::OffsetSetting::fields() {
    static constexpr Field all[]{
        stored<&OffsetSetting::bEnabled>("bEnabled"),
        stored<&OffsetSetting::bCorner>("bCorner"),
        stored<&OffsetSetting::bEdge>("bEdge"),
        stored<&OffsetSetting::cornerFactor>("cornerFactor"),
        stored<&OffsetSetting::edgeFactor>("edgeFactor"),
    };
    return all;
}

// ---- The device

namespace {

struct Device {
    std::string name = "normal";
    std::string xml;
    Vector2 screen;
    ScreenOrientation simulatedOrientation = ScreenOrientation::Unknown;
    std::optional<DeviceConfig> config;

    bool isNormal() const { return name == "normal"; }

    std::optional<DeviceConfig> read() const {
        const std::string file = "Configs/device_uioffset_cfg.xml";
        if (isNormal()) return std::nullopt;
        try {
            return DeviceConfig::find(xml.empty() ? AFileWrapper::af_ReadAllText(file) : xml, name, screen);
        } catch (const FormatException& fault) {
            throw FormatException((xml.empty() ? file : "the text in place of " + file) +
                                  " is broken: " + fault.what());
        }
    }
};

} // namespace

void UIAdjustmentsByDevices::SetupDevice(std::string name, int screenWidth, int screenHeight) {
    Device& device = enginePart<Device>();
    device.name = std::move(name);
    device.screen = {float(screenWidth), float(screenHeight)};
}

void UIAdjustmentsByDevices::SetupDeviceWithConfigXML(std::string name, std::string xml) {
    Device& device = enginePart<Device>();
    device.name = std::move(name);
    device.xml = std::move(xml);
}

void UIAdjustmentsByDevices::Simulate(std::string name, ScreenOrientation orientation) {
    Device& device = enginePart<Device>();
    device.name = std::move(name);
    device.simulatedOrientation = orientation;
    device.config = device.read();
    for (EngineObject* object : FindObjectsOfType(&Type)) {
        auto& component = static_cast<UIAdjustmentsByDevices&>(*object);
        if (component.destroyed()) continue;
        if (!component.isActiveAndEnabled()) component.capture();
        component.readOrientation();
        component.adjust();
    }
}

// ---- The component

namespace {

bool reacts(const Ref<UIAdjustmentsByDevices::OffsetSetting>& side) { return side && side->bEnabled; }

void keepClear(RectTransform::Placement& placement, Axis axis, std::optional<float> low,
               std::optional<float> high) {
    const float loss = low && high ? *low + *high : 0;
    along(axis, placement.sizeDelta) -= loss;
    along(axis, placement.anchoredPosition) +=
        low.value_or(-high.value_or(0)) - loss * along(axis, placement.pivot);
}

} // namespace

void UIAdjustmentsByDevices::OnEnable() {
    capture();
    readOrientation();
    adjust();
}

void UIAdjustmentsByDevices::Start() {
    if (enginePart<Device>().isNormal() || m_around.screen) return;
    GlobalEventHandler* screen = GlobalEventHandler::Instance();
    m_around.screen = screen;
    m_around.toResolution = screen->OnScreenResolutionChange.add([this](int, int, int, int) {
        if (!isActiveAndEnabled()) return;
        takeMoves();
        adjust();
    });
    m_around.toOrientation = screen->OnScreenOrientationChange.add([this](int, int) {
        if (!isActiveAndEnabled()) return;
        readOrientation();
        adjust();
    });
}

void UIAdjustmentsByDevices::OnDestroy() {
    if (!m_around.screen) return;
    m_around.screen->OnScreenResolutionChange.remove(m_around.toResolution);
    m_around.screen->OnScreenOrientationChange.remove(m_around.toOrientation);
}

void UIAdjustmentsByDevices::readOrientation() {
    m_orientation = enginePart<Device>().simulatedOrientation;
    if (m_orientation == ScreenOrientation::Unknown) m_orientation = Engine::current().screen.orientation;
}

// A canvas that fills the screen takes its own rectangle back in every pass.
float UIAdjustmentsByDevices::canvasScale() const {
    const Canvas* canvas = Canvas::of(*sceneNode());
    if (!canvas || (canvas->sceneNode() == sceneNode() && canvas->isRootCanvas())) return 0;
    return canvas->scaleFactor();
}

// A canvas on its own node may hear of this only later, and still fill the screen.
void UIAdjustmentsByDevices::onParentChanged() {
    if (Canvas* own = sceneNode()->GetComponent<Canvas>()) tell(*own, &UIListener::onParentChanged);
    onCanvasChanged();
}

// A window may be put on its canvas long after it was made.
void UIAdjustmentsByDevices::onCanvasChanged() {
    const float scale = canvasScale();
    if (scale == 0 || scale == m_around.canvasScale) return;
    takeMoves();
    adjust();
}

UIAdjustmentsByDevices::Place UIAdjustmentsByDevices::place() const {
    return {rectTransform()->anchoredPosition(), rectTransform()->sizeDelta()};
}

void UIAdjustmentsByDevices::capture() {
    if (!m_isAdjusted) m_own = place();
}

// Where a script has moved it since the last adjustment, that stays. A script that has put it back to its own
// place didn't know of the adjustment.
void UIAdjustmentsByDevices::takeMoves() {
    capture();
    if (!m_isAdjusted) return;
    const Place adjusted = std::exchange(m_adjusted, place());
    for (Vector2 Place::*member : {&Place::position, &Place::size})
        for (const Axis axis : {Axis::Horizontal, Axis::Vertical})
            if (float& own = along(axis, m_own.*member); own != along(axis, m_adjusted.*member))
                own += along(axis, m_adjusted.*member) - along(axis, adjusted.*member);
}

void UIAdjustmentsByDevices::putBack() {
    m_isAdjusted = false;
    RectTransform::Placement placement = rectTransform()->placement();
    placement.anchoredPosition = m_own.position;
    placement.sizeDelta = m_own.size;
    rectTransform()->setPlacement(placement);
}

float UIAdjustmentsByDevices::OffsetSetting::offsetFor(DeviceConfig::EdgeConfig hidden) const {
    const float sign = (bCorner && cornerFactor < 0) || (bEdge && edgeFactor < 0) ? -1 : 1;
    return sign * std::max({0.0f, bCorner ? sign * hidden.corner * cornerFactor : 0,
                            bEdge ? sign * hidden.edge * edgeFactor : 0});
}

UIAdjustmentsByDevices::Offsets UIAdjustmentsByDevices::offsets() const {
    Device& device = enginePart<Device>();
    if (!device.config) device.config = device.read();
    const DeviceConfig config = device.config.value_or(DeviceConfig{});
    DeviceConfig::OrientationConfig hidden;
    if (m_orientation == ScreenOrientation::LandscapeLeft) hidden = config.landscapeLeft;
    if (m_orientation == ScreenOrientation::LandscapeRight) hidden = config.landscapeRight;

    const Screen& screen = Engine::current().screen;
    Vector2 scale{float(screen.width) / config.referenceResolution.x,
                  float(screen.height) / config.referenceResolution.y};
    scale /= m_around.canvasScale;
    if (!isFinite(scale)) scale = {};
    const auto of = [](const Ref<OffsetSetting>& side, DeviceConfig::EdgeConfig edge, float unit) {
        return reacts(side) ? std::optional(side->offsetFor(edge) * unit) : std::nullopt;
    };
    return {of(LeftSetting, hidden.left, scale.x), of(RightSetting, hidden.right, scale.x),
            of(TopSetting, hidden.top, scale.y), of(BottomSetting, hidden.bottom, scale.y)};
}

void UIAdjustmentsByDevices::adjust() {
    m_around.canvasScale = canvasScale();
    if (m_around.canvasScale == 0) return;
    if (m_isAdjusted) putBack();
    if (destroyed()) return; // by somebody who heard of its size
    if (!reacts(LeftSetting) && !reacts(RightSetting) && !reacts(TopSetting) && !reacts(BottomSetting))
        return;

    auto [left, right, top, bottom] = offsets();
    if (HSymmetric && left && right)
        left = right = *left < 0 || *right < 0 ? std::min(*left, *right) : std::max(*left, *right);
    RectTransform::Placement placement = rectTransform()->placement();
    keepClear(placement, Axis::Horizontal, left, right);
    keepClear(placement, Axis::Vertical, bottom, top);
    m_isAdjusted = true;
    m_adjusted = {placement.anchoredPosition, placement.sizeDelta};
    rectTransform()->setPlacement(placement);
    if (DefaultForceUpdateCanvases || ForceUpdateCanvases) Canvas::ForceUpdateCanvases();
}
