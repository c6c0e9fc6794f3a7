/*
 * Lets equal texts share one string through a cache that drops the least recently used. The static
 * methods work on one common cache under its mutex; the other methods take no lock, so a separate
 * cache used by several threads needs its own.
 */
#include "util/StringCacheByChars.h"

#include "util/BinaryReaderEx.h"

#include <mutex>

namespace StringUtility {
namespace {

struct {
    std::mutex lock;
    StringCacheByChars cache{512, 4096};
} unique;

} // namespace

StringCacheByChars::Text StringCacheByChars::GetFromString(const std::string& str) {
    // A hit also moves the text to the most recently used place, so even a lookup changes the
    // cache and needs the lock.
    const Text* text = holds(str) ? m_texts.TryGetValue(str) : nullptr;
    return text ? *text : nullptr;
}

StringCacheByChars::Text StringCacheByChars::Add(std::string str) {
    if (Text text = GetFromString(str)) return text;
    const Text text = std::make_shared<const std::string>(std::move(str));
    // A text that the cache does not hold is still returned, as a copy of its own.
    return holds(*text) ? m_texts.Add(*text, text, false) : text;
}

StringCacheByChars::Text StringCacheByChars::AddUniqueString(std::string str) {
    const std::lock_guard guard(unique.lock);
    return unique.cache.Add(std::move(str));
}

StringCacheByChars::Text StringCacheByChars::GetUniqueStringFromString(const std::string& str) {
    const std::lock_guard guard(unique.lock);
    return unique.cache.GetFromString(str);
}

StringCacheByChars::Text StringCacheByChars::ReadUniqueUTF8String(BinaryReaderEx& br) {
    // The reading is done before the lock is taken, so a slow stream does not hold up other
    // threads.
    return AddUniqueString(br.ReadUTF8String());
}

} // namespace StringUtility
