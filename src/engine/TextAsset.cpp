/*
 * Hands out an asset's bytes through a shared pointer, so a copy of that pointer outlives the
 * asset's death, and builds the text from those bytes anew on each call.
 */
#include "engine/TextAsset.h"

#include "util/Utf8.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo TextAsset::Type{describe<TextAsset, EngineObject>("OmbraEngine.TextAsset")};

std::span<const Field> TextAsset::fields() {
    static constexpr Field all[]{
        stored<&TextAsset::m_bytes>("bytes"),
    };
    return all;
}

const std::shared_ptr<TextAsset::Bytes>& TextAsset::bytes() const {
    checkAlive();
    return m_bytes;
}

std::string TextAsset::text() const { return utf8::sanitise({bytes()->begin(), bytes()->end()}); }

void TextAsset::die() {
    EngineObject::die();
    m_bytes = nullptr; // somebody may still read them
}

} // namespace OmbraEngine
