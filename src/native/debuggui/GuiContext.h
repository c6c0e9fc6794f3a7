#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct ImGuiContext;

namespace OrvelMobile {

// A context of the library, with what this folder must remember of it.
struct GuiContext {
    static GuiContext& current(); // or an exception

    // Makes a call of the library, unless the context is broken. An assertion that fails in it is logged,
    // breaks the context and gives false. It leaves the call by a jump: nothing in there may have a
    // destructor.
    bool call(const std::function<void()>& library);

    enum class Opened { Window, TreeNode };
    bool close(); // the last of those

    ImGuiContext* library = nullptr;
    bool isInFrame = false;
    std::vector<Opened> open;
    std::vector<std::uint32_t> indices; // of the list that was last asked for
    std::string failure;                // what broke it
};

} // namespace OrvelMobile
