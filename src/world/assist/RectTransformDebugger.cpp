/*
 * Each Update formats the rectangle's measures as one text and compares it with the text kept from
 * the last time. Only a difference is logged, so a still rectangle writes nothing.
 */
#include "world/assist/RectTransformDebugger.h"

#include "engine/Log.h"
#include "engine/RectTransform.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo RectTransformDebugger::Type{
    describe<RectTransformDebugger, ScriptBehaviour>("OmbraAssist.RectTransformDebugger")};

void RectTransformDebugger::Update() {
    const RectTransform* rect = rectTransform();
    if (!rect) {
        // The flag is set as it is read, so a missing RectTransform is reported once and not every
        // frame.
        if (!std::exchange(m_run.hasWarned, true)) Log::warning(ToString() + " has no RectTransform to show");
        return;
    }
    const auto listed = [](const RectTransform::Corners& at) {
        return fmt::format("{},{},{},{}", at[0].ToString(), at[1].ToString(), at[2].ToString(),
                           at[3].ToString());
    };
    const std::string text = fmt::format(
        "anchoredPosition3D={}\r\noffset={}, {}\r\nsizeDelta = {}\r\nlocalPosition={}\r\nlocalEular={}\r\n"
        "localRect={}\r\nworldRect={}\r\ndrivenProps=None",
        rect->anchoredPosition3D().ToString(), rect->offsetMin().ToString(), rect->offsetMax().ToString(),
        rect->sizeDelta().ToString(), rect->localPosition().ToString(), rect->localEulerAngles().ToString(),
        listed(rect->GetLocalCorners()), listed(rect->GetWorldCorners()));
    // The exchange stores the new text and yields the old one for the comparison. The first text
    // differs from the initial empty one, so it is logged.
    if (std::exchange(m_run.info, text) != text) Log::warning(text);
}

} // namespace OmbraAssist
