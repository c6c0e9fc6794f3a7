/*
 * Keeps track of the one living set of text caches, which the engine makes on demand, and empties
 * it when the game stops, when assets are unloaded and when it is destroyed.
 */
#include "ui/text/TextCaches.h"

#include "host/StopGameCleaner.h"

namespace OmbraEngineEx {

namespace {

TextCaches* existing = nullptr;

const bool registered = StopGameCleaner::Register([] {
    // Tests the pointer rather than calling current(), which would create caches just to clear
    // them.
    if (existing) existing->clear();
});

} // namespace

TextCaches& TextCaches::current() { return existing ? *existing : OmbraEngine::enginePart<TextCaches>(); }

TextCaches::TextCaches(OmbraEngine::Engine& engine) {
    existing = this;
    engine.resources.unloading.add([this] { forgetTexts(); });
}

TextCaches::~TextCaches() {
    clear(); // generators that live on must know that their entries are gone
    existing = nullptr;
}

void TextCaches::clear() {
    forgetTexts();
    // The marks survive forgetTexts, since they hold ids and keep no font alive.
    watchedFonts.clear();
}

void TextCaches::forgetTexts() {
    layouts.Clear();
    preferredSizes.Clear();
    wraps.Clear();
}

std::size_t TextCaches::Hash::operator()(const Key& key) const {
    return std::hash<std::u16string>()(key.text) * 31 + key.settings.hash();
}

} // namespace OmbraEngineEx
