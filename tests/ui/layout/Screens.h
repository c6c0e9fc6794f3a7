/*
 * Builds a window from bundle text, instantiates it under a canvas, steps the engine and gives the
 * resulting rectangles as text that a test can compare. The string helpers nest into each other
 * and their result goes to open(), which runs one frame before the test looks. After a test
 * changes something itself, it has to call frame() or turnScreen() before it reads areas again.
 * Log text gathers during the whole test and has to be empty at its end.
 */
#pragma once

#include "engine/RectTransform.h"
#include "engine/ui/Canvas.h"
#include "tests/support/Bundle.h"
#include "ui/layout/AspectRatioFitter.h"
#include "ui/layout/CanvasScaler.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/EdgeAnchor.h"
#include "ui/layout/GridLayoutGroup.h"
#include "ui/layout/LayoutElement.h"
#include "ui/layout/LinearLayoutGroup.h"
#include "ui/layout/ReferLayoutElement.h"
#include "ui/layout/Snap.h"
#include "ui/layout/UIAdjustmentsByDevices.h"
#include "ui/layout/VariantTransform.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;
using namespace OmbraEngine::UI;

// Windows as a bundle holds them, cloned under a canvas that covers the screen.
class Screens : public testing::Test {
protected:
    // Members are initialised in the order of their declaration, so `log` exists before the
    // listener that writes to it is added.
    Screens() : m_heard(Log::received().add([this](const LogEntry& entry) { log += entry.text; })) {}
    ~Screens() override {
        // The listener holds `this`, and `engine` is destroyed after `log`. Without this line, a
        // message logged during that teardown would reach a dead string.
        Log::received().remove(m_heard);
        EXPECT_EQ(log, "");
    }

    static std::string component(std::string_view type, std::string_view fields = "",
                                 std::string_view records = "") {
        return fmt::format("<component class='{}' {}>{}</component>", type, fields, records);
    }
    static std::string child(std::string_view name, std::string_view parts) {
        return fmt::format("<child name='{}'>{}</child>", name, parts);
    }
    static std::string rectangle(std::string_view fields) { return component("RectTransform", fields); }
    static std::string wish(std::string_view fields) {
        return child("wish", component("LayoutElement", fields));
    }

    void open(const std::string& parts) {
        if (window) EngineObject::DestroyImmediate(window);
        const TestBundle bundle(
            "<bundle><asset class='SceneNode' name='window'>" + parts + "</asset></bundle>",
            {&AspectRatioFitter::Type, &ContentSizeFitter::Type, &EdgeAnchor::Type, &GridLayoutGroup::Type,
             &HorizontalLayoutGroup::Type, &LayoutElement::Type, &LinearLayoutGroup::Type,
             &OrientationTransform::Type, &RectContent::Type, &RectTransform::Type, &ReferLayoutElement::Type,
             &ResizedSnap::Type, &ScaledSnap::Type, &UIAdjustmentsByDevices::Type, &VersionTransform::Type,
             &VerticalLayoutGroup::Type});
        window =
            as<SceneNode>(EngineObject::Instantiate(bundle.asset<SceneNode>(), canvas->transform(), false));
        frame();
    }
    void frame() { engine.Step(0.1f); }
    // A screen of 1280 x 720 becomes one of 720 x 1280, and the step lets the window react.
    void turnScreen() {
        std::swap(engine.screen.width, engine.screen.height);
        frame();
    }
    RectTransform* at(std::string_view path) const { return window->transform()->Find(path)->asRect(); }
    template <class T> T* at(std::string_view path) const { return at(path)->sceneNode()->GetComponent<T>(); }

    // "left top width x height", from the upper left corner of the parent, in its units.
    static std::string area(const RectTransform* rectangle) {
        // rect() is relative to the node's own position, so the corner is that position plus the
        // scaled upper left of the rectangle. With a rectangle from -50 to 50 and a top of 20, at
        // position 0 in a parent that starts at -200 and has its top at 150, the text begins "150
        // 130".
        const Rect own = rectangle->rect(), parent = rectangle->parentRect()->rect();
        const Vector2 scale = rectangle->localScale().xy(), size = scaled(own.size(), scale);
        const Vector2 corner = rectangle->localPosition().xy() + scaled({own.xMin(), own.yMax()}, scale);
        // Adding 0 turns a negative zero into a plain one: -0.04 would otherwise be written as
        // "-0".
        const auto round = [](float n) { return std::round(n * 10) / 10 + 0.0f; };
        return fmt::format("{} {} {}x{}", round(corner.x - parent.xMin()), round(parent.yMax() - corner.y),
                           round(size.x), round(size.y));
    }
    std::string childAreas(std::string_view path = "") const {
        std::string areas;
        for (const Ref<SceneNode>& node : at(path)->children())
            areas += (areas.empty() ? "" : ", ") + area(node->transform()->asRect());
        return areas;
    }

    // Stands first so that it is constructed before the canvas node is created.
    Engine engine;
    Canvas* canvas = SceneNode::Create("canvas")->AddComponent<Canvas>();
    SceneNode* window = nullptr;
    std::string log; // a test takes out what it expects

private:
    Signal<const LogEntry&>::Id m_heard;
};
