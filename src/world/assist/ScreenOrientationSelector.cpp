/*
 * Compares the screen's shape with the last one seen in every Update, and on a change switches
 * both lists of nodes and then raises the event.
 */
#include "world/assist/ScreenOrientationSelector.h"

#include "engine/Engine.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo ScreenOrientationSelector::Type{
    describe<ScreenOrientationSelector, ScriptBehaviour>("OmbraAssist.ScreenOrientationSelector")};

std::span<const Field> ScreenOrientationSelector::fields() {
    static constexpr Field all[]{
        stored<&ScreenOrientationSelector::landscapeElements>("landscapeElements"),
        stored<&ScreenOrientationSelector::portraitElements>("portraitElements"),
    };
    return all;
}

void ScreenOrientationSelector::Update() {
    const Screen& screen = Engine::current().screen;
    // A square screen, such as 1000 by 1000, counts as portrait.
    const Orientation now = screen.height >= screen.width ? Orientation::Portrait : Orientation::Landscape;
    // NoneYet equals neither result, so the first call gets past this.
    if (std::exchange(m_run.lastOrientation, now) == now) return;
    const auto show = [](Elements elements, bool shown) { // of a copy: what wakes may change the list
        for (const auto& element : elements)
            if (element) element->SetActive(shown);
    };
    show(landscapeElements, now == Orientation::Landscape);
    // Runs second, so a node in both lists is shown in portrait and hidden in landscape.
    show(portraitElements, now == Orientation::Portrait);
    if (!destroyed()) m_OrientationChangeEvent->Invoke(std::int32_t(now));
}

} // namespace OmbraAssist
