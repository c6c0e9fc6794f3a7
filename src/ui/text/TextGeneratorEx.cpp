/*
 * Lays out a text in two steps: it is wrapped here, at a fitted size if that is asked for, and the
 * string with its line breaks then goes to the engine's generator with wrapping turned off.
 * Layouts, wraps and preferred sizes are cached under the text and its settings, so generators
 * that show the same share the work. A layout is good for one version of its font's texture only.
 * A generator holds a counted cache entry while it shows a shared layout, and Invalidate gives it
 * back. Legacy mode goes round both the wrapping and the caches.
 */
#include "ui/text/TextGeneratorEx.h"

#include "util/text/LineBreaker.h"

namespace OmbraEngineEx {

using namespace OmbraEngine;
using RichTextHelper::Markup;

constinit TypeInfo TextGeneratorEx::Type{describe<TextGeneratorEx, Object>("OmbraEngineEx.TextGeneratorEx")};

namespace {

TextCaches::Key keyOf(std::u16string_view text, TextGenerationSettings settings) {
    // Done before the key exists, so that size 0 and the font's own size, say 24, find the same
    // entry.
    if (settings.fontSize == 0 && settings.font) settings.fontSize = settings.font->fontSize();
    return {std::u16string(text), std::move(settings)};
}

bool isUpToDate(const PopulatedResult& layout, const Font& font) {
    // Texture coordinates hold for one version of the texture, so a matching key alone isn't
    // enough.
    return layout.generator && layout.generator->textureVersion == font.textureVersion();
}

// For a text that has its line breaks, and the sizes of its tags, already.
TextGenerationSettings fittedTo(int size, TextGenerationSettings settings) {
    settings.horizontalOverflow = HorizontalWrapMode::Overflow;
    settings.resizeTextForBestFit = false;
    settings.fontSize = size;
    return settings;
}

} // namespace

// A key doesn't tell which kind of generator made a result, so a legacy one must stay out of the
// caches: its results differ for the same key.
TextGeneratorEx::TextGeneratorEx(bool isLegacy, bool usesCaches)
    : m_isLegacy(isLegacy), m_usesCaches(usesCaches && !isLegacy) {}

// ---- Laying out

bool TextGeneratorEx::Populate(std::u16string_view text, Settings settings) {
    Key key = keyOf(text, std::move(settings));
    if (!key.settings.font) {
        Invalidate();
        return false;
    }
    if (isUpToDate(m_shown, *key.settings.font) && key == m_last) return true;

    // Nothing changes here before the layout is whole: meanwhile other texts may be built, and this be read.
    TextCaches::Layouts::Handle entry = m_usesCaches ? sharedLayout(key) : nullptr;
    // A copy of the two references, so this generator keeps its layout even when another one
    // replaces the value in the entry.
    PopulatedResult layout = entry ? entry->value : layOut(key);
    // This clears the members, so they are assigned after it. The new entry is already counted by
    // now: if it is the old one, laid out anew for a rebuilt texture, its count doesn't fall to
    // zero in between.
    Invalidate();
    m_last = std::move(key);
    m_shown = std::move(layout);
    m_entry = std::move(entry);
    return true;
}

void TextGeneratorEx::Invalidate() {
    // Clearing the caches makes an entry invalid, and then there is no count left to give back.
    if (m_entry && m_entry->IsValid()) TextCaches::current().layouts.ReleaseRef(m_entry);
    m_entry = nullptr;
    m_shown = {};
    m_last = {};
}

TextCaches::Layouts::Handle TextGeneratorEx::sharedLayout(const Key& key) const {
    TextCaches::Layouts& layouts = TextCaches::current().layouts;
    TextCaches::Layouts::Handle entry = layouts.TryGetValue(key);
    if (!entry || !isUpToDate(entry->value, *key.settings.font.get())) {
        PopulatedResult layout = layOut(key);
        entry = layouts.TryGetValue(key); // once more: a rebuilt texture has other texts laid out
        if (!entry) return layouts.AddNew(key, std::move(layout));
        // The stale value is replaced within its entry, so the other holders' counts stay right.
        entry->value = std::move(layout);
    }
    layouts.AddRef(entry);
    return entry;
}

PopulatedResult TextGeneratorEx::layOut(const Key& key) const {
    // A copy, because wrapping rewrites the settings for the engine's generator while the key must
    // keep those that were asked for.
    Settings settings = key.settings;
    const PopulatedResult layout{WrapAndBestFitText(key.text, settings), make<TextGenerator>()};
    layout.generator->Populate(layout.wrapped->text(), settings);
    return layout;
}

// The settings become those that the engine's generator needs for the result.
TextGeneratorEx::Wrapped TextGeneratorEx::WrapAndBestFitText(std::u16string_view text,
                                                             Settings& settings) const {
    // The settings stay as they are, so the engine's generator does the wrapping and fitting.
    if (m_isLegacy) return std::make_shared<WrappedText>(text, Markup::None);
    // A height below one counts as none: 0.7 is floored to 0, and the text keeps its font size.
    if (settings.resizeTextForBestFit && settings.wraps() && std::floor(settings.generationExtents.y) != 0) {
        // Lines break elsewhere at each size, so every size that is tried wraps the text again
        // before its height is measured.
        const int fitSize = settings.bestFit([&](int size) {
            return TextGenerator::GetPreferredHeight(wrapAt(size, text, settings)->text(),
                                                     fittedTo(size, settings));
        });
        const Wrapped wrapped = wrapAt(fitSize, text, settings);
        settings = fittedTo(fitSize, settings);
        return wrapped;
    }

    Key key{std::u16string(text), settings};
    key.settings.verticalOverflow = VerticalWrapMode::Truncate; // it makes no difference to a wrap
    const Wrapped* known = m_usesCaches ? TextCaches::current().wraps.TryGetValue(key) : nullptr;
    // The pointer is copied out of the cache, so the wrap lives on if its entry is dropped.
    const Wrapped wrapped = known ? *known : wrapAt(settings.fontSize, text, settings);
    if (m_usesCaches && !known) TextCaches::current().wraps.Add(key, wrapped, false);
    // Only now, since the key and the wrap needed the caller's mode. Left as it was, the engine's
    // generator would break the finished lines again.
    settings.horizontalOverflow = HorizontalWrapMode::Overflow;
    return wrapped;
}

TextGeneratorEx::Wrapped TextGeneratorEx::wrapAt(int fitSize, std::u16string_view text,
                                                 const Settings& settings) const {
    if (!settings.wraps()) return std::make_shared<WrappedText>(text, markupOf(settings));
    const WrappedText::Room room{*settings.font, settings.fontStyle, settings.sizesAt(fitSize),
                                 pixelsOfRoom(settings.generationExtents.x, settings.scaleFactor)};
    return std::make_shared<WrappedText>(text, markupOf(settings), room);
}

Markup TextGeneratorEx::markupOf(const Settings& settings) const {
    // The legacy branch answers outside callers only: WrapAndBestFitText passes no markup in that
    // mode and doesn't come here.
    return !settings.richText ? Markup::None : m_isLegacy ? Markup::Escaped : Markup::Source;
}

// ---- Measuring

float TextGeneratorEx::GetPreferredWidth(std::u16string_view text, Settings settings) {
    return preferredSize(keyOf(text, std::move(settings)), true);
}

float TextGeneratorEx::GetPreferredHeight(std::u16string_view text, Settings settings) {
    return preferredSize(keyOf(text, std::move(settings)), false);
}

float TextGeneratorEx::preferredSize(const Key& key, bool isWidth) const {
    if (!key.settings.font) return 0;
    auto& sizes = TextCaches::current().preferredSizes;
    const auto side = isWidth ? &TextCaches::PreferredSize::width : &TextCaches::PreferredSize::height;
    // Width and height share an entry but are asked for separately, so a known entry may still
    // lack the side that is wanted.
    if (const auto* known = m_usesCaches ? sizes.TryGetValue(key) : nullptr; known && known->*side)
        return *(known->*side);

    Settings settings = key.settings;
    // The preferred width is that of the unwrapped text. The key keeps the caller's mode, as it
    // was made before.
    if (isWidth) settings.horizontalOverflow = HorizontalWrapMode::Overflow;
    const Wrapped wrapped = WrapAndBestFitText(key.text, settings);
    const float size = isWidth ? TextGenerator::GetPreferredWidth(wrapped->text(), settings)
                               : TextGenerator::GetPreferredHeight(wrapped->text(), settings);
    if (m_usesCaches) sizes.Add(key, {}, false).*side = size;
    return size;
}

// ---- Reading the result

const TextGenerator& TextGeneratorEx::result() const {
    // Stands in while nothing is shown, so that the accessors give empty lists without a null test
    // of their own.
    static const TextGenerator empty{};
    return m_shown.generator ? *m_shown.generator : empty;
}

std::u16string_view TextGeneratorEx::LastInternalString() const {
    return m_shown.wrapped ? m_shown.wrapped->text() : std::u16string_view();
}

int TextGeneratorEx::PlainCharPosToInternal(int position) const {
    // Without a layout there is only position 0, and negative positions pass through: 5 becomes 0,
    // -1 stays -1.
    return m_shown.wrapped ? m_shown.wrapped->fromSource(position) : std::min(position, 0);
}

int TextGeneratorEx::PlainCharPosFromInternal(int position) const {
    return m_shown.wrapped ? m_shown.wrapped->toSource(position) : std::min(position, 0);
}

int TextGeneratorEx::GetDummyCharPos(std::u16string_view text, int index) {
    // The index counts down at each placeholder. With placeholders at 1 and 3, index 1 falls to 0
    // at the first and is answered with 3. A negative index gives -1.
    for (int at = 0; index >= 0 && at < std::ssize(text); ++at)
        if (text[at] == DummyChar && index-- == 0) return at;
    return -1;
}

int TextGeneratorEx::GetDummyCharPosWithOffset(std::u16string_view text, int index, int offset) {
    int at = GetDummyCharPos(text, index);
    if (at < 0) return -1;
    for (const int step = offset > 0 ? 1 : -1; offset != 0; offset -= step) {
        // One step moves at least one character, then on over soft breaks. From a placeholder at 1
        // with a soft break at 2, an offset of 1 leads to 3. The bounds guard only the reading, so
        // the result may lie outside the text.
        at += step;
        while (at >= 0 && at < std::ssize(text) && text[at] == SoftLineBreakChar) at += step;
    }
    return at;
}

// ---- For scripts

void TextGeneratorEx::AddNotifyFontTextureChangeFont(const Font& font) {
    TextCaches::current().watchedFonts[font.GetInstanceID()] = font.textureVersion();
}

bool TextGeneratorEx::IsFontTextureChanged(const Font& font) {
    const auto& watched = TextCaches::current().watchedFonts;
    const auto found = watched.find(font.GetInstanceID());
    // A font without a mark counts as changed, which is also the case after the caches were
    // cleared.
    return found == watched.end() || found->second != font.textureVersion();
}

} // namespace OmbraEngineEx
