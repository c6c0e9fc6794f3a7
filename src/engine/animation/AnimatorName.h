#pragma once

#include "util/object/StoredForm.h"

#include <string>

namespace OmbraEngine {

// 32-bit FNV-1a. Given the hash of what stands before the text, it is that of both.
constexpr std::int32_t animatorHash(std::string_view text, std::int32_t before = std::int32_t(2166136261u)) {
    auto hash = std::uint32_t(before);
    for (const char byte : text) hash = (hash ^ std::uint8_t(byte)) * 16777619u;
    return std::int32_t(hash);
}

// How a caller names a parameter or a state: by its text, or by the hash of that.
struct AnimatorKey {
    AnimatorKey(std::string_view text) : text(text), hash(animatorHash(text)) {}
    AnimatorKey(const std::string& text) : AnimatorKey(std::string_view(text)) {}
    AnimatorKey(const char* text) : AnimatorKey(std::string_view(text)) {}
    AnimatorKey(std::int32_t hash) : hash(hash) {}

    std::string ToString() const {
        return text.empty() ? std::to_string(hash) : '"' + std::string(text) + '"';
    }

    std::string_view text;
    std::int32_t hash;
};

// A name in a controller, which keeps its hash.
class AnimatorName {
public:
    AnimatorName(const char* text = "") : AnimatorName(std::string_view(text)) {}
    AnimatorName(std::string_view text) : m_text(text), m_hash(animatorHash(text)) {}

    const std::string& text() const { return m_text; }
    std::int32_t hash() const { return m_hash; }

private:
    std::string m_text;
    std::int32_t m_hash;
};

} // namespace OmbraEngine

template <> struct StoredForm<OmbraEngine::AnimatorName> {
    static void read(OmbraEngine::AnimatorName& name, StoredValue& from) { name = from.text(); }
};
