#pragma once

#include "engine/ScriptBehaviour.h"

#include <set>

namespace OmbraEngine {
class Font;
}

namespace OmbraEngineEx {

// While it lives, new generators share no layouts of the fonts that the texts below it had when it woke.
class DisableTextGeneratorExFontCache final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static bool IsDisabled(const OmbraEngine::Font* font);

    void Awake() override;
    void OnDestroy() override;

private:
    NotCopied<std::set<std::int32_t>> m_fonts; // their ids
};

} // namespace OmbraEngineEx
