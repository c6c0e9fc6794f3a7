#include "engine/KeyCode.h"

#include <ranges>

namespace OmbraEngine {

namespace {

// Keys whose codes follow one another.
constexpr struct {
    KeyCode first;
    std::string_view names;
} runs[] = {
    {KeyCode::Backspace, "backspace|tab"},
    {KeyCode::Return, "return"},
    {KeyCode::Pause, "pause"},
    {KeyCode::Escape, "escape"},
    {KeyCode::Space, "space"},
    {KeyCode::Delete, "delete"},
    {KeyCode::Keypad0, "[0]|[1]|[2]|[3]|[4]|[5]|[6]|[7]|[8]|[9]|[.]|[/]|[*]|[-]|[+]|enter"},
    {KeyCode::Up, "up|down|right|left|insert|home|end|page up|page down"},
    {KeyCode::F1, "f1|f2|f3|f4|f5|f6|f7|f8|f9|f10|f11|f12|f13|f14|f15"},
    {KeyCode::Numlock, "numlock|caps lock|scroll lock"},
    {KeyCode::RightShift, "right shift|left shift|right ctrl|left ctrl|right alt|left alt"},
};

constexpr std::string_view ownNames = "',-./0123456789;=[\\]`abcdefghijklmnopqrstuvwxyz";

} // namespace

std::optional<KeyCode> keyNamed(std::string_view name) {
    if (name.size() == 1 && ownNames.find(name) != ownNames.npos) return KeyCode{name[0]};
    for (const auto& run : runs)
        for (int code = static_cast<int>(run.first); const auto each : std::views::split(run.names, '|')) {
            if (std::string_view(each.begin(), each.end()) == name) return KeyCode{code};
            ++code;
        }
    return std::nullopt;
}

} // namespace OmbraEngine
