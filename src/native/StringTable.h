#pragma once

#include <initializer_list>
#include <map>
#include <string>
#include <string_view>

namespace PatcherSpace {

// The translations of the update's texts. The code names each by its English wording, which is shown where
// there is no other.
class StringTable {
public:
    // <any><any origin="must update" translation="..."/></any>. False when it is no XML, and at an entry
    // without attributes: those before that one stay.
    bool LoadText(std::string_view content);

    std::string operator[](std::string_view origin) const;
    std::string format(std::string_view origin,
                       std::initializer_list<std::string> arguments) const; // {0}, {1}

private:
    std::map<std::string, std::string, std::less<>> m_stringMap;
};

} // namespace PatcherSpace
