/*
 * Lists the fields of a scene text under the names they are stored by, and gives up its font on
 * request. No text is measured or drawn here.
 */
#include "engine/text/TextMesh.h"

#include "util/math/Stored.h"

namespace OmbraEngine {

constinit TypeInfo TextMesh::Type{describe<TextMesh, Component>("OmbraEngine.TextMesh")};

std::span<const Field> TextMesh::fields() {
    // Static, because the span that is returned points into it.
    static constexpr Field all[]{
        stored<&TextMesh::text>("text"),
        stored<&TextMesh::font>("font"),
        stored<&TextMesh::fontSize>("fontSize"),
        stored<&TextMesh::fontStyle>("fontStyle"),
        stored<&TextMesh::offsetZ>("offsetZ"),
        stored<&TextMesh::alignment>("alignment"),
        stored<&TextMesh::anchor>("anchor"),
        stored<&TextMesh::characterSize>("characterSize"),
        stored<&TextMesh::lineSpacing>("lineSpacing"),
        stored<&TextMesh::tabSize>("tabSize"),
        stored<&TextMesh::richText>("richText"),
        stored<&TextMesh::color>("color"),
    };
    return all;
}

// Drops the reference to the font and leaves the other fields as they are.
void TextMesh::letGo() { font = nullptr; }

} // namespace OmbraEngine
