#pragma once

#include <string>
#include <string_view>

class TypeInfo;

namespace OmbraEngine {

// Texts on their way into a URL and back, as forms write them: a space is "+".
struct WWW {
    static TypeInfo Type;

    static std::string EscapeURL(std::string_view text);
    static std::string UnEscapeURL(std::string_view text); // a broken escape is "?"
};

} // namespace OmbraEngine
