/*
 * Collects the ids of the fonts that the texts below a component use when it wakes, and answers
 * from the ids of all such living components whether a font is disabled.
 */
#include "ui/text/DisableTextGeneratorExFontCache.h"

#include "engine/SceneNode.h"
#include "ui/text/Text.h"

namespace OmbraEngineEx {

using namespace OmbraEngine;

constinit TypeInfo DisableTextGeneratorExFontCache::Type{
    describe<DisableTextGeneratorExFontCache, ScriptBehaviour>(
        "OmbraEngineEx.DisableTextGeneratorExFontCache")};

namespace {

std::multiset<std::int32_t> disabledFonts; // each once for every component that lists it

} // namespace

bool DisableTextGeneratorExFontCache::IsDisabled(const Font* font) {
    return font && disabledFonts.contains(font->GetInstanceID());
}

void DisableTextGeneratorExFontCache::Awake() {
    for (const UI::Text* text : sceneNode()->GetComponentsInChildren<UI::Text>(true))
        if (text->font()) m_fonts.insert(text->font()->GetInstanceID());
    disabledFonts.insert(m_fonts.begin(), m_fonts.end());
}

void DisableTextGeneratorExFontCache::OnDestroy() {
    // This takes out one entry, where erasing by value would also remove those of other components
    // with the same font.
    for (const std::int32_t font : m_fonts) disabledFonts.extract(font);
    m_fonts.clear();
}

} // namespace OmbraEngineEx
