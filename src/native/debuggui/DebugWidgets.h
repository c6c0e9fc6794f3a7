#pragma once

#include <string>
#include <string_view>

class TypeInfo;

namespace OrvelMobile {

// What debug windows are drawn with: the scripts' table "ImGui". No use of it can end the process. These are
// exceptions, and do nothing: a call outside a frame of the GUI, an empty name or label, a number that isn't
// finite, and closing what wasn't opened last. So is a failed assertion of the library, after which the rest
// of the frame draws nothing.
struct DebugWidgets {
    static TypeInfo Type;
    static constexpr std::size_t longestText = 16000; // in bytes; the rest is cut off

    static bool Begin(std::string_view name); // whether it is unfolded; it needs its End either way
    static void End();
    static bool TreeNode(std::string_view label); // only one that is unfolded has a TreePop
    static void TreePop();

    static void SetNextWindowPos(float x, float y);
    static void SetNextWindowSize(float width, float height);
    static void SameLine();
    static void Separator();

    static void Text(std::string_view text); // never a format
    static bool Button(std::string_view label);

    // These say whether they have changed the value.
    static bool Checkbox(std::string_view label, bool& value);
    static bool SliderFloat(std::string_view label, float& value, float min, float max);
    static bool InputText(std::string_view label, std::string& text);
};

} // namespace OrvelMobile
