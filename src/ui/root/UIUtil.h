#pragma once

#include <string>
#include <string_view>

class TypeInfo;

// Texts as the authors of windows write them.
class UIUtil {
public:
    static TypeInfo Type;

    static std::string ConverString(std::string_view text); // a backslash and an n become a line break
    static int StringToInt(std::string_view text);          // 0 for what is no decimal integer
};
