/*
 * Keeps the current context and turns failed assertions of Dear ImGui into a false from
 * GuiContext::call. The call sets a jump target, the assertion handler notes what failed and jumps
 * there, and the message stored in `failure` then bars the context from further calls. Creating,
 * switching and destroying keep our current context and the library's in step.
 */
#include "native/debuggui/GuiContext.h"

#include "native/NativeLog.h"
#include "native/debuggui/DebugGui.h"
#include "util/Exceptions.h"

#include <imgui.h>

#include <csetjmp>
#include <utility>

namespace OrvelMobile {

namespace {

GuiContext* currentContext = nullptr;

// One for each thread, so an assertion can't jump into another thread's stack. Calls must not
// nest: the inner one would leave null for the rest of the outer.
thread_local std::jmp_buf* wayOut = nullptr; // while the library is called
const char *failedCondition = nullptr, *failedFunction = nullptr;

bool passesAssertions(const std::function<void()>& library) {
    std::jmp_buf here;
    // setjmp gives 0 when the target is set, and 1 when the handler jumps back to it.
    if (setjmp(here) != 0) return false;
    wayOut = &here;
    library();
    wayOut = nullptr;
    return true;
}

} // namespace

// The library is built with its assertions on, and the linker leads all assertions here. An exception would
// have to pass functions that don't let it.
extern "C" {
[[noreturn]] void __real___assert_fail(const char* condition, const char* file, unsigned line,
                                       const char* function);
[[noreturn]] void __wrap___assert_fail(const char* condition, const char* file, unsigned line,
                                       const char* function) {
    // Outside a call there is nowhere to jump, so the assertion ends the process as usual.
    if (!wayOut) __real___assert_fail(condition, file, line, function);
    failedCondition = condition, failedFunction = function;
    // Cleared before the jump, since the way back through setjmp skips the line that does it after
    // a good call.
    std::longjmp(*std::exchange(wayOut, nullptr), 1);
}
}

GuiContext& GuiContext::current() {
    return currentContext ? *currentContext : throw InvalidOperationException("the debug GUI has no context");
}

bool GuiContext::call(const std::function<void()>& library) {
    if (isBroken(*this)) return false;
    if (passesAssertions(library)) return true;
    failure = fmt::format("ImGui failed in {}: {}", failedFunction, failedCondition);
    open.clear();
    log(LogType::Error, failure);
    return false;
}

bool GuiContext::close() {
    const Opened last = open.back();
    // Taken off before the call, which clears the list when it fails. The list must not be empty.
    open.pop_back();
    return call(last == Opened::Window ? ImGui::End : ImGui::TreePop);
}

GuiContext* imgui_CreateContext() {
    auto* context = new GuiContext;
    context->library = ImGui::CreateContext();
    ImGui::SetCurrentContext(context->library);
    ImGui::GetIO().IniFilename = ImGui::GetIO().LogFilename = nullptr; // it writes no files
    // Allows lists with more vertices than 16-bit indices reach; imgui_GetDrawData_CmdListsData
    // adds the offsets that result.
    ImGui::GetIO().BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
    imgui_SetCurrentContext(currentContext ? currentContext : context);
    return context;
}

void imgui_DestroyContext(GuiContext* context) {
    if (!context) return;
    ImGui::SetCurrentContext(context->library);
    // Goes past GuiContext::call, which would refuse a broken context and so leave it undestroyed.
    passesAssertions([context] { ImGui::DestroyContext(context->library); });
    imgui_SetCurrentContext(currentContext == context ? nullptr : currentContext);
    delete context;
}

void imgui_SetCurrentContext(GuiContext* context) {
    currentContext = context;
    ImGui::SetCurrentContext(context ? context->library : nullptr);
}

GuiContext* currentGuiContext() { return currentContext; }
bool isBroken(const GuiContext& context) { return !context.failure.empty(); }

} // namespace OrvelMobile
