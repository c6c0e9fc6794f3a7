/*
 * Shades a mesh from one colour to another by the height of its vertices. If the node has a text,
 * heights are measured within the line that a quad belongs to, as the text's generator laid it
 * out; otherwise they are measured over the whole mesh. The walk over a text goes through quads
 * and lines side by side, so it needs four vertices a quad and quads in the order of the lines.
 */
#include "ui/text/Gradient.h"

#include "engine/SceneNode.h"
#include "ui/graphics/VertexHelper.h"
#include "ui/text/Text.h"
#include "util/math/Stored.h"

namespace OmbraEngine::UI {

constinit TypeInfo Gradient::Type{describe<Gradient, BaseMeshEffect>("Gradient")};

std::span<const Field> Gradient::fields() {
    static constexpr Field all[]{
        stored<&Gradient::topColor>("topColor"),
        stored<&Gradient::bottomColor>("bottomColor"),
    };
    return all;
}

void Gradient::ModifyMesh(VertexHelper& mesh) {
    // An empty mesh has no lowest and highest vertex, which colorWhole relies on.
    if (mesh.currentVertCount() == 0) return;
    if (Text* text = sceneNode()->GetComponent<Text>())
        colorLines(mesh, *text);
    else
        colorWhole(mesh);
}

Color32 Gradient::colorAt(float y, float top, float height) const {
    // This is 0 at the top and 1 at the bottom: with a top of 10 and a height of 20, a y of 5
    // gives 0.25.
    const float depth = height > 0 ? (top - y) / height : 0;
    return lerp(topColor.toColor32().toColor(), bottomColor.toColor32().toColor(), depth).toColor32();
}

void Gradient::colorLines(VertexHelper& mesh, Text& text) const {
    const std::vector<Vector3>& positions = mesh.GetPositions();
    std::span<const UILineInfo> linesLeft = text.cachedTextGenerator()->lines();
    const float pixelsPerUnit = text.pixelsPerUnit();
    const Color32 ownColor = text.color().toColor32();
    // With an infinite bottom, the first quad that has a width is sure to fetch the first line.
    float top = 0, height = 0, bottom = INFINITY;
    for (std::size_t quad = 0; quad + 4 <= positions.size(); quad += 4) {
        // A quad without width shows nothing, and its height must not move the walk on to another
        // line.
        if (std::abs(positions[quad].x - positions[quad + 2].x) < 0.001f) continue;
        const float middle = (positions[quad].y + positions[quad + 2].y) / 2;
        // A quad whose middle lies below the current line belongs to a later one. The loop may
        // pass several lines, as some have no visible quads; when none are left, the last one
        // stays in force.
        for (; middle < bottom && !linesLeft.empty(); linesLeft = linesLeft.subspan(1)) {
            top = linesLeft.front().topY / pixelsPerUnit;
            height = float(linesLeft.front().height) / pixelsPerUnit;
            bottom = top - height;
        }
        for (std::size_t i = quad; i < quad + 4; ++i) {
            Color32& color = mesh.GetColors()[i];
            const Color shade = colorAt(positions[i].y, top, height).toColor();
            // A vertex in the text's own colour takes on the shade. One that a tag has coloured is
            // only made lighter or darker: a shade with a grey value of 0.5 gives a factor of 1
            // and leaves it as it is.
            color = (color == ownColor ? color.toColor() * shade : color.toColor() * (2 * shade.grayscale()))
                        .toColor32();
        }
    }
}

void Gradient::colorWhole(VertexHelper& mesh) const {
    const std::vector<Vector3>& positions = mesh.GetPositions();
    const auto [lowest, highest] = std::ranges::minmax(positions, {}, &Vector3::y);
    for (std::size_t i = 0; i < positions.size(); ++i)
        mesh.GetColors()[i] = colorAt(positions[i].y, highest.y, highest.y - lowest.y);
}

} // namespace OmbraEngine::UI
