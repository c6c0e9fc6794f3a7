#pragma once

#include <cstdint>

struct ImDrawList;
struct ImFontAtlas;
struct ImGuiIO;

// The native side of the debug GUI, over Dear ImGui: what drives a frame, feeds it input, and hands out what
// it has drawn. The widgets are in DebugWidgets.h. For the main thread.
namespace OrvelMobile {

struct ImVec2 {
    float x = 0, y = 0;
};
struct ImVec4 {
    float x = 0, y = 0, z = 0, w = 0;
};
struct ImDrawVert {
    ImVec2 pos; // pixels from the top left
    ImVec2 uv;
    std::uint32_t col; // in memory red, green, blue, alpha
};
#pragma pack(push, 4)
struct ImDrawCmd {
    std::uint32_t elemCount; // of indices; they follow those of the command before
    ImVec4 clipRect;         // the least x and y, then the greatest
    void *textureId, *userCallback, *userCallbackData;
};
#pragma pack(pop)
static_assert(sizeof(ImDrawVert) == 20 && sizeof(ImDrawCmd) == 44);

// ---- Contexts. All else works on the current one, and throws without one.

struct GuiContext;
GuiContext* imgui_CreateContext(); // it becomes the current one only when there is none
void imgui_DestroyContext(GuiContext* context);
void imgui_SetCurrentContext(GuiContext* context);
GuiContext* currentGuiContext();

// An assertion of the library has failed in it, and is in the log. From then on it draws nothing.
bool isBroken(const GuiContext& context);

// ---- The frame

void imgui_NewFrame();
void imgui_EndFrame(); // closes what is still open, with a warning
void imgui_Render();

// ---- What was drawn, good until the next frame. These two give 0 when there is an answer.

int imgui_GetDrawData(ImDrawList**& lists, int& listCount, int& totalIndexCount, int& totalVertexCount);
// The indices are good until it is called again.
int imgui_GetDrawData_CmdListsData(int listIndex, const void*& commands, int& commandCount,
                                   const void*& indices, int& indexCount, const void*& vertices,
                                   int& vertexCount);
void imgui_GetDrawCmd_FromVector(const void* commands, int index, ImDrawCmd& command);
void imgui_GetDrawIdx_FromVector(const void* indices, int index, std::uint32_t& vertexIndex);
void imgui_GetDrawVtx_FromVector(const void* vertices, int index, ImDrawVert& vertex);

// ---- Settings

ImGuiIO* imgui_IO();
void imgui_IO_SetConfigFlags(ImGuiIO* io, int flags);
int imgui_IO_ConfigFlags(ImGuiIO* io);
void imgui_IO_SetBackendFlags(ImGuiIO* io, int flags);
int imgui_IO_BackendFlags(ImGuiIO* io);
void imgui_IO_SetDeltaTime(ImGuiIO* io, float seconds);
float imgui_IO_DeltaTime(ImGuiIO* io);
void imgui_IO_SetDisplaySize(ImGuiIO* io, ImVec2 size);
void imgui_IO_DisplaySize(ImGuiIO* io, ImVec2& size);
void imgui_IO_SetUserData(ImGuiIO* io, void* data);
void imgui_Style_GetColor(std::uint32_t index, ImVec4& color);

ImFontAtlas* imgui_IO_FontAtlas(ImGuiIO* io);
bool imgui_GetTexDataAsRGBA32(ImFontAtlas* atlas, unsigned char*& pixels, int& width, int& height,
                              int& bytesPerPixel);

// ---- Input. A key, a code or a button that there isn't is an exception.

// The keys are 0 to 20: tab, left, right, up, down, page up, page down, home, end, insert, delete, backspace,
// space, return, escape, A, C, V, X, Y, Z.
void imgui_IO_SetKeyMap(ImGuiIO* io, int key, int keyCode);
void imgui_IO_SetKeyDown(ImGuiIO* io, int keyCode, bool down);
void imgui_IO_SetKeyboardModifier(ImGuiIO* io, bool ctrl, bool shift, bool alt, bool super);
void imgui_IO_AddInputChars(ImGuiIO* io, const char* utf8);
void imgui_IO_ClearInputChars(ImGuiIO* io);
void imgui_IO_SetMousePos(ImGuiIO* io, ImVec2 position);
void imgui_IO_SetMouseDown(ImGuiIO* io, int button, bool down);
void imgui_IO_SetMouseWheel(ImGuiIO* io, float vertical, float horizontal);

} // namespace OrvelMobile
