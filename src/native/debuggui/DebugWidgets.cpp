/*
 * Puts Dear ImGui's widgets behind checks that turn a script's mistakes into exceptions. Labels
 * and numbers are checked first; then draw() or closeLast() makes sure that a frame is running and
 * hands the work to GuiContext::call. Begin and TreeNode note what they opened in the context's
 * list, and End and TreePop take it off again. That list has to mirror the library's own nesting,
 * since imgui_EndFrame closes whatever is left in it.
 */
#include "native/debuggui/DebugWidgets.h"

#include "native/debuggui/DebugGui.h"
#include "native/debuggui/GuiContext.h"
#include "util/Exceptions.h"
#include "util/object/TypeInfo.h"

#include <imgui.h>

#include <algorithm>
#include <cmath>

namespace OrvelMobile {

constinit TypeInfo DebugWidgets::Type{describeStatic("ImGui")};

namespace {

using Opened = GuiContext::Opened;

GuiContext& drawingContext() {
    // Asks for the pointer instead of GuiContext::current(), so that a missing context gives the
    // same message as a missing frame.
    GuiContext* context = currentGuiContext();
    if (!context || !context->isInFrame) throw InvalidOperationException("ImGui can only draw in onRender");
    return *context;
}

// False when the context was broken before.
bool draw(const std::function<void()>& widget) {
    GuiContext& context = drawingContext();
    if (isBroken(context)) return false;
    // An earlier failure has returned above, so a false here means that this very widget broke the
    // context. The script thus gets one exception for it, and later widgets are silent.
    return context.call(widget) ? true : throw InvalidOperationException(context.failure);
}

void closeLast(Opened kind, std::string_view complaint) {
    GuiContext& context = drawingContext();
    // Must come before the look at the list: a failure clears it, and the End of a window opened
    // earlier would be blamed for that.
    if (isBroken(context)) return;
    // Refusing a mismatch before the library sees it keeps the context usable.
    if (context.open.empty() || context.open.back() != kind) throw InvalidOperationException(complaint);
    if (!context.close()) throw InvalidOperationException(context.failure);
}

// As far as the library reads it, and never in the middle of a character.
std::string shortened(std::string_view text) {
    std::size_t length = std::min({text.find('\0'), text.size(), DebugWidgets::longestText});
    // text[length] is the first byte cut off. If it continues a UTF-8 character, the cut moves
    // back to that character's start, at most 3 bytes. A three-byte character at 15999 makes the
    // length go from 16000 to 15999.
    for (int back = 0; back < 3 && length > 0 && length < text.size() && (text[length] & 0xC0) == 0x80;
         ++back)
        --length;
    return std::string(text.substr(0, length));
}

std::string labelOf(std::string_view text) {
    std::string label = shortened(text);
    // Tested after shortening, so a label that begins with a zero byte is refused too.
    if (label.empty()) throw ArgumentException("ImGui needs a name or label that isn't empty");
    return label;
}

void checkFinite(std::initializer_list<float> numbers) {
    for (const float number : numbers)
        if (!std::isfinite(number)) throw ArgumentException("ImGui needs numbers that are finite");
}

// Draws a widget that has a label, and gives its answer.
template <class Widget> bool ask(std::string_view text, Widget widget) {
    // Built outside the lambda, because a failed assertion jumps out of the lambda without running
    // destructors.
    const std::string label = labelOf(text);
    bool answer = false;
    draw([&] { answer = widget(label.c_str()); });
    return answer;
}

} // namespace

bool DebugWidgets::Begin(std::string_view name) {
    const bool isUnfolded = ask(name, [](const char* label) { return ImGui::Begin(label); });
    // Reached only if ask() didn't throw, so a refused window is never noted. A broken context has
    // opened nothing. TreeNode needs no such test, as ask() answers false there.
    if (!isBroken(drawingContext())) drawingContext().open.push_back(Opened::Window);
    return isUnfolded;
}

bool DebugWidgets::TreeNode(std::string_view label) {
    const bool isUnfolded = ask(label, [](const char* text) { return ImGui::TreeNode(text); });
    if (isUnfolded) drawingContext().open.push_back(Opened::TreeNode);
    return isUnfolded;
}

void DebugWidgets::End() { closeLast(Opened::Window, "ImGui.End: what was opened last is no window"); }
void DebugWidgets::TreePop() {
    closeLast(Opened::TreeNode, "ImGui.TreePop: what was opened last is no tree node");
}

void DebugWidgets::SetNextWindowPos(float x, float y) {
    checkFinite({x, y});
    draw([=] { ImGui::SetNextWindowPos({x, y}); });
}

void DebugWidgets::SetNextWindowSize(float width, float height) {
    checkFinite({width, height});
    draw([=] { ImGui::SetNextWindowSize({width, height}); });
}

void DebugWidgets::SameLine() {
    draw([] { ImGui::SameLine(); });
}

void DebugWidgets::Separator() { draw(ImGui::Separator); }

void DebugWidgets::Text(std::string_view text) {
    const std::string shown = shortened(text);
    draw([&] { ImGui::TextUnformatted(shown.c_str()); });
}

bool DebugWidgets::Button(std::string_view label) {
    return ask(label, [](const char* text) { return ImGui::Button(text); });
}

bool DebugWidgets::Checkbox(std::string_view label, bool& value) {
    return ask(label, [&](const char* text) { return ImGui::Checkbox(text, &value); });
}

bool DebugWidgets::SliderFloat(std::string_view label, float& value, float min, float max) {
    checkFinite({value, min, max});
    return ask(label, [&](const char* text) { return ImGui::SliderFloat(text, &value, min, max); });
}

bool DebugWidgets::InputText(std::string_view label, std::string& text) {
    std::string buffer = shortened(text);
    // The library edits in place, so the buffer gets its full size, zero-filled, with one byte for
    // the terminator.
    buffer.resize(longestText + 1);
    const bool changed =
        ask(label, [&](const char* name) { return ImGui::InputText(name, buffer.data(), buffer.size()); });
    // Takes the text up to its terminator, not the whole buffer. If ask() throws, the caller's
    // text stays as it was.
    text = buffer.c_str();
    return changed;
}

} // namespace OrvelMobile
