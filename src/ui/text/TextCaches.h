#pragma once

#include "engine/Engine.h"
#include "engine/text/TextGenerator.h"
#include "util/LRUCacheMap.h"
#include "util/ReferencedLRUCacheMap.h"

#include <map>

namespace OmbraEngineEx {

// A finished layout. It never changes, so all who show the same text can share it.
struct PopulatedResult {
    std::shared_ptr<const OmbraEngine::WrappedText> wrapped;
    Ref<OmbraEngine::TextGenerator> generator;

    void OnValueReleased() { *this = {}; }
};

// What the text generators share: a part of the engine, which is emptied when the game stops.
struct TextCaches {
    static TextCaches& current();
    explicit TextCaches(OmbraEngine::Engine& engine);
    ~TextCaches();
    void clear();
    void forgetTexts(); // also before unused assets are unloaded, since the keys hold fonts

    struct Key {
        std::u16string text;
        OmbraEngine::TextGenerationSettings settings;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Key& key) const;
    };
    struct PreferredSize {
        std::optional<float> width, height;
    };
    using Layouts = ReferencedLRUCacheMap<Key, PopulatedResult, Hash>;

    Layouts layouts{256, 32};
    LRUCacheMap<Key, PreferredSize, Hash> preferredSizes{4096}; // more than a layout group has texts
    LRUCacheMap<Key, std::shared_ptr<const OmbraEngine::WrappedText>, Hash> wraps{1024};

    std::map<std::int32_t, int> watchedFonts; // by their ids: the version of the texture that a script saw
};

} // namespace OmbraEngineEx
