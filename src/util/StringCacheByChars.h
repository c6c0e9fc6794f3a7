#pragma once

#include "util/LRUCacheMap.h"

#include <memory>
#include <string>

class BinaryReaderEx;

namespace StringUtility {

// Equal texts share one copy while the cache holds it. It holds neither empty texts nor those above its
// limit.
class StringCacheByChars {
public:
    using Text = std::shared_ptr<const std::string>;

    StringCacheByChars(std::size_t CharsMaxLen, std::size_t MaxCachedStringCount)
        : m_charsMaxLen(CharsMaxLen), m_texts(MaxCachedStringCount) {}

    std::size_t CharsMaxLen() const { return m_charsMaxLen; }
    Text GetFromString(const std::string& str); // null when there is none
    Text Add(std::string str);
    void Clear() { m_texts.Clear(); }

    // The cache that all threads share: 4096 texts of up to 512 bytes.
    static Text AddUniqueString(std::string str);
    static Text GetUniqueStringFromString(const std::string& str);
    static Text ReadUniqueUTF8String(BinaryReaderEx& br);

private:
    bool holds(const std::string& str) const { return !str.empty() && str.size() <= m_charsMaxLen; }

    std::size_t m_charsMaxLen;
    LRUCacheMap<std::string, Text> m_texts;
};

} // namespace StringUtility
