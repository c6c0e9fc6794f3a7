/*
 * Shifts or shrinks a rectangle by what the current phone hides at the edges and corners of its
 * screen. The static methods name the device in an engine-wide Device; shift() reads its entry
 * when first needed and turns it into canvas units, and adjust() swaps the shift applied last for
 * the new one. Enabling, a change of canvas and the signals of GlobalEventHandler all lead to
 * adjust(). It needs the scale of a canvas, so without one it only notes the home place and waits
 * for onCanvasChanged().
 */
#include "ui/layout/UIAdjustmentsByDevices.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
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
    // Static, since the span that is returned points into the array and must outlive the call.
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

// One per engine, shared by all components through enginePart. An empty xml stands for the file,
// and config keeps the entry that was read last.
struct Device {
    std::string name = "normal";
    std::string xml;
    Vector2 screen;
    ScreenOrientation simulatedOrientation = ScreenOrientation::Unknown;
    std::optional<DeviceConfig> config;

    bool isNormal() const { return name == "normal"; }

    std::optional<DeviceConfig> read() const {
        const std::string file = "Configs/device_uioffset_cfg.xml";
        // The normal device has no entry, so neither the file nor the text is touched for it.
        if (isNormal()) return std::nullopt;
        try {
            return DeviceConfig::find(xml.empty() ? AFileWrapper::af_ReadAllText(file) : xml, name, screen);
        } catch (const FormatException& fault) {
            // Thrown anew to say which source is at fault: the parser's message alone doesn't tell
            // the file from a text given in its place.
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
    // Read here at once, because shift() only reads when there is no entry yet and would go on
    // with that of the previous device.
    device.config = device.read();
    // Adjusting can update the canvases, and what runs then may destroy objects further down the
    // list.
    for (EngineObject* object : FindObjectsOfType(&Type))
        if (!object->destroyed()) static_cast<UIAdjustmentsByDevices&>(*object).adjust();
}

// ---- The component

static bool reacts(const Ref<UIAdjustmentsByDevices::OffsetSetting>& side) { return side && side->bEnabled; }

void UIAdjustmentsByDevices::Start() {
    // A normal device needs no signals. A screen that is already set means that this component has
    // subscribed before, and a second time would overwrite the ids that OnDestroy needs.
    if (enginePart<Device>().isNormal() || m_around.screen) return;
    // The subscription lasts until OnDestroy, so a disabled component still hears the signals and
    // has to ignore them. OnEnable makes up for what it missed.
    const auto onChange = [this](auto...) {
        if (isActiveAndEnabled()) adjust();
    };
    GlobalEventHandler* screen = GlobalEventHandler::Instance();
    m_around.screen = screen;
    m_around.toResolution = screen->OnScreenResolutionChange.add(onChange);
    m_around.toOrientation = screen->OnScreenOrientationChange.add(onChange);
}

void UIAdjustmentsByDevices::OnDestroy() {
    // Null if Start never subscribed or the handler is gone; the ids mean nothing then.
    if (!m_around.screen) return;
    m_around.screen->OnScreenResolutionChange.remove(m_around.toResolution);
    m_around.screen->OnScreenOrientationChange.remove(m_around.toOrientation);
}

// A window may be put on its canvas long after it was made. A canvas on its own node has to hear of that
// first.
void UIAdjustmentsByDevices::onCanvasChanged() {
    if (Canvas* own = sceneNode()->GetComponent<Canvas>()) tell(*own, &UIListener::onCanvasChanged);
    const Canvas* canvas = Canvas::of(*sceneNode());
    if (canvas && canvas->scaleFactor() != m_around.canvasScale) adjust();
}

void UIAdjustmentsByDevices::OnDisable() {
    if (!m_home) return;
    // Taking the home away lets the next adjustment note a new one. The shift has to be cleared
    // with it: otherwise the next adjust() could subtract an offset that is no longer in the
    // placement.
    const Place home = *std::exchange(m_home, std::nullopt);
    m_shift = {};
    RectTransform::Placement placement = rectTransform()->placement();
    placement.anchoredPosition = home.position;
    placement.sizeDelta = home.size;
    rectTransform()->setPlacement(placement);
}

// What scripts have moved stays so. One that has put it exactly back home didn't know of the shift.
void UIAdjustmentsByDevices::adjust() {
    // Set to 0 before the early returns, so that onCanvasChanged() sees a difference as soon as
    // there is a canvas with a scale, and tries again.
    m_around.canvasScale = 0;
    const Canvas* own = sceneNode()->GetComponent<Canvas>();
    if (own && (own->isRootCanvas() || !own->isActiveAndEnabled())) return; // it may still fill the screen
    RectTransform::Placement placement = rectTransform()->placement();
    // Noted only once, while the placement holds no shift yet. Later calls would take the shifted
    // place for home.
    if (!m_home) m_home = {placement.anchoredPosition, placement.sizeDelta};
    const Canvas* canvas = Canvas::of(*sceneNode());
    if (!canvas) return;

    m_around.canvasScale = canvas->scaleFactor();
    const bool any =
        reacts(LeftSetting) || reacts(RightSetting) || reacts(TopSetting) || reacts(BottomSetting);
    // shift() divides by canvasScale, which must therefore be set by now. If no side reacts any
    // more, the new shift is empty and the loop just takes the old one out.
    const Place old = std::exchange(m_shift, any ? shift() : Place{});
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        // With home at 0, an old shift of 30 and a new one of 40: left alone, it is at 30 and goes
        // to 30 - 30 + 40 = 40. Moved to 50 by a script, it goes to 60. Put back to exactly 0, it
        // has lost the old shift already, so nothing is subtracted and it goes to 40.
        const auto move = [&](Vector2& from, Vector2 Place::*member) {
            float& at = along(axis, from);
            if (at != along(axis, (*m_home).*member)) at -= along(axis, old.*member);
            at += along(axis, m_shift.*member);
        };
        move(placement.anchoredPosition, &Place::position);
        move(placement.sizeDelta, &Place::size);
    }
    rectTransform()->setPlacement(placement);
    if (any && (DefaultForceUpdateCanvases || ForceUpdateCanvases)) Canvas::ForceUpdateCanvases();
}

// One negative factor in use makes the whole result negative, and a value of the other sign then
// drops out against the 0. Corner 40 with factor 1 and edge 60 with factor 0.5 give max(0, 40, 30)
// = 40. With a corner factor of -1 they give -max(0, 40, -30) = -40.
float UIAdjustmentsByDevices::OffsetSetting::offsetFor(DeviceConfig::EdgeConfig hidden) const {
    const float sign = (bCorner && cornerFactor < 0) || (bEdge && edgeFactor < 0) ? -1 : 1;
    return sign * std::max({0.0f, bCorner ? sign * hidden.corner * cornerFactor : 0,
                            bEdge ? sign * hidden.edge * edgeFactor : 0});
}

UIAdjustmentsByDevices::Place UIAdjustmentsByDevices::shift() const {
    Device& device = enginePart<Device>();
    // As long as read() finds no entry, it is asked again at each adjustment, and the defaults of
    // DeviceConfig are used.
    if (!device.config) device.config = device.read();
    const DeviceConfig config = device.config.value_or(DeviceConfig{});
    const Screen& screen = Engine::current().screen;
    ScreenOrientation orientation = device.simulatedOrientation;
    if (orientation == ScreenOrientation::Unknown) orientation = screen.orientation;
    // Keeps its defaults in orientations other than the two landscape ones.
    DeviceConfig::OrientationConfig hidden;
    if (orientation == ScreenOrientation::LandscapeLeft) hidden = config.landscapeLeft;
    if (orientation == ScreenOrientation::LandscapeRight) hidden = config.landscapeRight;

    // From units of the entry to pixels, then to canvas units. A screen 2400 wide, a reference of
    // 1200 and a canvas scale of 1.5 give 2 / 1.5 = 1.33, so 60 in the entry become 80 on the
    // canvas.
    Vector2 scale{float(screen.width) / config.referenceResolution.x,
                  float(screen.height) / config.referenceResolution.y};
    scale /= m_around.canvasScale;
    // A reference or canvas scale of 0 would put infinities or NaN into the placement; the offsets
    // become 0 instead.
    if (!isFinite(scale)) scale = {};
    // Empty for a side that doesn't react, which is not the same as 0: a side that reacts with 0
    // still makes its pair shrink the rectangle rather than move it.
    const auto of = [](const Ref<OffsetSetting>& side, DeviceConfig::EdgeConfig edge, float unit) {
        return reacts(side) ? std::optional(side->offsetFor(edge) * unit) : std::nullopt;
    };
    auto left = of(LeftSetting, hidden.left, scale.x), right = of(RightSetting, hidden.right, scale.x);
    // The larger one by distance in the shared direction: 30 and 50 become 50 on both sides. As
    // soon as one is negative the smaller wins, so -30 and 10 become -30.
    if (HSymmetric && left && right)
        left = right = *left < 0 || *right < 0 ? std::min(*left, *right) : std::max(*left, *right);

    Place shift;
    // With one side, the rectangle moves by it, away from that side. With two, it loses their sum,
    // and the position makes up for the pivot: left 80, right 20 and a pivot of 0.5 give a size of
    // -100 and a position of 80 - 50 = 30, which moves the left edge by 80 and the right one by
    // -20.
    const auto keepClear = [&](Axis axis, std::optional<float> low, std::optional<float> high) {
        const float loss = low && high ? *low + *high : 0;
        along(axis, shift.size) = -loss;
        along(axis, shift.position) =
            low.value_or(-high.value_or(0)) - loss * along(axis, rectTransform()->pivot());
    };
    keepClear(Axis::Horizontal, left, right);
    // The bottom is the low side, as y grows upwards.
    keepClear(Axis::Vertical, of(BottomSetting, hidden.bottom, scale.y), of(TopSetting, hidden.top, scale.y));
    return shift;
}
