/*
 * Drives Dear ImGui's frames, feeds it settings and input, and hands out what it drew in a form
 * that a renderer outside can read. The order is input, imgui_NewFrame, widgets, imgui_EndFrame,
 * imgui_Render, then the draw data. The steps of a frame go through GuiContext::call, so a failed
 * assertion breaks the context instead of ending the process. The current context carries the
 * state they share: whether a frame is running, what is still open, and the indices widened last.
 */
#include "native/debuggui/DebugGui.h"

#include "native/NativeLog.h"
#include "native/debuggui/GuiContext.h"
#include "util/Exceptions.h"

#include <imgui.h>

#include <bit>
#include <span>
#include <utility>

// In this namespace the records are ours. The library's have "::" before them.
namespace OrvelMobile {

namespace {

// The index comes as 64 bits so that int and std::uint32_t both fit without changing their value.
// Negative ones are caught first, because std::cmp_less would count them as smaller than Count.
template <class T, std::size_t Count> T& element(T (&all)[Count], std::int64_t index, std::string_view name) {
    return index >= 0 && std::cmp_less(index, Count) ? all[index] : throw ArgumentOutOfRangeException(name);
}

// Null until a frame has been rendered. A broken context has drawn nothing.
const ImDrawData* drawData() {
    // An empty record has 0 lists, so a renderer gets a good answer with nothing to draw, and
    // never sees data that a jump out of the library may have left half built.
    static const ImDrawData nothing;
    return isBroken(GuiContext::current()) ? &nothing : ImGui::GetDrawData();
}

} // namespace

// ---- The frame

void imgui_NewFrame() {
    GuiContext& context = GuiContext::current();
    context.call(ImGui::NewFrame);
    // Set even when the call failed: the widgets of a broken context then draw nothing quietly,
    // where outside a frame they would throw.
    context.isInFrame = true;
}

void imgui_EndFrame() {
    GuiContext& context = GuiContext::current();
    context.isInFrame = false;
    // Counted before the loop empties the list. The loop ends even if closing fails, since close()
    // takes its entry off first and a failure clears the rest.
    const std::size_t leftOpen = context.open.size();
    while (!context.open.empty()) context.close();
    // Comes after the closing, because the library expects each window and tree node to be closed
    // by the end of its frame.
    context.call(ImGui::EndFrame);
    if (leftOpen > 0)
        log(LogType::Warning, fmt::format("ImGui: {} windows and tree nodes were left open", leftOpen));
}

void imgui_Render() { GuiContext::current().call(ImGui::Render); }

// ---- What was drawn

int imgui_GetDrawData(ImDrawList**& lists, int& listCount, int& totalIndexCount, int& totalVertexCount) {
    const ImDrawData* data = drawData();
    if (!data) return -1;
    lists = data->CmdLists;
    listCount = data->CmdListsCount;
    totalIndexCount = data->TotalIdxCount;
    totalVertexCount = data->TotalVtxCount;
    return 0;
}

// The library's indices have 16 bits, and count from an offset that each command has.
int imgui_GetDrawData_CmdListsData(int listIndex, const void*& commands, int& commandCount,
                                   const void*& indices, int& indexCount, const void*& vertices,
                                   int& vertexCount) {
    const ImDrawData* data = drawData();
    if (!data || listIndex < 0 || listIndex >= data->CmdListsCount) return -1;
    const ImDrawList& list = *data->CmdLists[listIndex];
    std::vector<std::uint32_t>& wide = GuiContext::current().indices;
    // The vector belongs to the context and keeps its memory between calls, so asking for one list
    // after another seldom allocates.
    wide.clear();
    // Adding the offset here lets the renderer treat the vertices as one array: offset 65000 and
    // index 1000 give 66000, more than 16 bits hold. Copying command by command also makes the
    // ranges adjoin. If the first command has 6 indices, the second begins at 6, and the renderer
    // needs no offsets at all.
    for (const ::ImDrawCmd& command : list.CmdBuffer)
        for (const ImDrawIdx index : std::span(list.IdxBuffer.Data + command.IdxOffset, command.ElemCount))
            wide.push_back(command.VtxOffset + index);

    commands = list.CmdBuffer.Data, commandCount = list.CmdBuffer.Size;
    indices = wide.data(), indexCount = static_cast<int>(wide.size());
    vertices = list.VtxBuffer.Data, vertexCount = list.VtxBuffer.Size;
    return 0;
}

// The commands are the library's own records, with another layout than ours, so a caller has to
// fetch them one by one through here. The index isn't checked and must lie below the commandCount
// given with them.
void imgui_GetDrawCmd_FromVector(const void* commands, int index, ImDrawCmd& command) {
    const ::ImDrawCmd& own = static_cast<const ::ImDrawCmd*>(commands)[index];
    command = {own.ElemCount, std::bit_cast<ImVec4>(own.ClipRect), own.TextureId,
               reinterpret_cast<void*>(own.UserCallback), own.UserCallbackData};
}

// Reads the widened 32-bit indices, not the library's 16-bit ones, so the pointer must come from
// imgui_GetDrawData_CmdListsData.
void imgui_GetDrawIdx_FromVector(const void* indices, int index, std::uint32_t& vertexIndex) {
    vertexIndex = static_cast<const std::uint32_t*>(indices)[index];
}

void imgui_GetDrawVtx_FromVector(const void* vertices, int index, ImDrawVert& vertex) {
    vertex = std::bit_cast<ImDrawVert>(static_cast<const ::ImDrawVert*>(vertices)[index]);
}

// ---- Settings

ImGuiIO* imgui_IO() {
    // Called for its exception: without a context, ImGui::GetIO would fail an assertion outside
    // GuiContext::call, and that ends the process.
    GuiContext::current();
    return &ImGui::GetIO();
}

// These accessors work on the io they are given, whichever context is current.
void imgui_IO_SetConfigFlags(ImGuiIO* io, int flags) { io->ConfigFlags = flags; }
int imgui_IO_ConfigFlags(ImGuiIO* io) { return io->ConfigFlags; }
void imgui_IO_SetBackendFlags(ImGuiIO* io, int flags) { io->BackendFlags = flags; }
int imgui_IO_BackendFlags(ImGuiIO* io) { return io->BackendFlags; }
void imgui_IO_SetDeltaTime(ImGuiIO* io, float seconds) { io->DeltaTime = seconds; }
float imgui_IO_DeltaTime(ImGuiIO* io) { return io->DeltaTime; }
void imgui_IO_SetDisplaySize(ImGuiIO* io, ImVec2 size) { io->DisplaySize = {size.x, size.y}; }
void imgui_IO_DisplaySize(ImGuiIO* io, ImVec2& size) { size = std::bit_cast<ImVec2>(io->DisplaySize); }
void imgui_IO_SetUserData(ImGuiIO* io, void* data) { io->UserData = data; }

void imgui_Style_GetColor(std::uint32_t index, ImVec4& color) {
    GuiContext::current();
    color = std::bit_cast<ImVec4>(element(ImGui::GetStyle().Colors, index, "index"));
}

ImFontAtlas* imgui_IO_FontAtlas(ImGuiIO* io) { return io->Fonts; }

bool imgui_GetTexDataAsRGBA32(ImFontAtlas* atlas, unsigned char*& pixels, int& width, int& height,
                              int& bytesPerPixel) {
    // The first request builds the font atlas, which can fail assertions, hence the detour through
    // call(). The pixels stay the atlas's property.
    return GuiContext::current().call(
        [&] { atlas->GetTexDataAsRGBA32(&pixels, &width, &height, &bytesPerPixel); });
}

// ---- Input

// The library has the keypad's Enter before the letters.
void imgui_IO_SetKeyMap(ImGuiIO* io, int key, int keyCode) {
    // Keys up to escape, 14, keep their number and later ones move up by one: A is 15 here and 16
    // in the library. The sum is made in 64 bits, so that the greatest int can't overflow before
    // element() refuses it.
    element(io->KeyMap, std::int64_t{key} + (key > ImGuiKey_Escape), "key") = keyCode;
}

void imgui_IO_SetKeyDown(ImGuiIO* io, int keyCode, bool down) {
    element(io->KeysDown, keyCode, "keyCode") = down;
}

void imgui_IO_SetKeyboardModifier(ImGuiIO* io, bool ctrl, bool shift, bool alt, bool super) {
    io->KeyCtrl = ctrl, io->KeyShift = shift, io->KeyAlt = alt, io->KeySuper = super;
}

void imgui_IO_AddInputChars(ImGuiIO* io, const char* utf8) { io->AddInputCharactersUTF8(utf8); }
void imgui_IO_ClearInputChars(ImGuiIO* io) { io->ClearInputCharacters(); }
void imgui_IO_SetMousePos(ImGuiIO* io, ImVec2 position) { io->MousePos = {position.x, position.y}; }
void imgui_IO_SetMouseDown(ImGuiIO* io, int button, bool down) {
    element(io->MouseDown, button, "button") = down;
}

void imgui_IO_SetMouseWheel(ImGuiIO* io, float vertical, float horizontal) {
    // Replaces the values, so a second call before the frame doesn't add to the first.
    io->MouseWheel = vertical, io->MouseWheelH = horizontal;
}

} // namespace OrvelMobile
