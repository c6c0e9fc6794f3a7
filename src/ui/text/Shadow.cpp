/*
 * Makes shadows by growing the mesh: for each offset the top layer is appended once more, and the
 * layer it was copied from is moved and recoloured. Triangles added later are drawn over earlier
 * ones, so the last copy is the graphic itself. Outline runs the same loop with four offsets,
 * which gives five layers. The setters only mark the vertices dirty.
 */
#include "ui/text/Shadow.h"

#include "ui/graphics/VertexHelper.h"
#include "util/math/Stored.h"

namespace OmbraEngine::UI {

constinit TypeInfo Shadow::Type{describe<Shadow, BaseMeshEffect>("OmbraEngine.UI.Shadow")};
constinit TypeInfo Outline::Type{describe<Outline, Shadow>("OmbraEngine.UI.Outline")};

std::span<const Field> Shadow::fields() {
    static constexpr Field all[]{
        stored<&Shadow::m_color>("m_EffectColor"),
        stored<&Shadow::m_distance>("m_EffectDistance"),
        stored<&Shadow::m_usesGraphicAlpha>("m_UseGraphicAlpha"),
        stored<&Shadow::m_usesGraphicColor>("m_UseGraphicColor"),
    };
    return all;
}

void Shadow::setEffectColor(Color color) {
    m_color = color;
    setVerticesDirty();
}

void Shadow::setEffectDistance(Vector2 distance) {
    constexpr float farthest = 600;
    distance = {std::clamp(distance.x, -farthest, farthest), std::clamp(distance.y, -farthest, farthest)};
    // The clamped value is compared, so going from 600 to 700 changes nothing and costs no new
    // mesh.
    if (std::exchange(m_distance, distance) != distance) setVerticesDirty();
}

void Shadow::setUseGraphicAlpha(bool uses) {
    m_usesGraphicAlpha = uses;
    setVerticesDirty();
}

Color32 Shadow::shadowOf(Color32 vertex) const {
    const Color32 effect = m_color.toColor32();
    Color32 shadow = m_usesGraphicColor ? vertex : effect;
    // The alphas multiply, so a fading graphic takes its shadow along: 200 with an effect alpha of
    // 128 gives 25600 / 255 = 100.
    if (m_usesGraphicAlpha) shadow.a = static_cast<std::uint8_t>(vertex.a * effect.a / 255);
    return shadow;
}

void Shadow::addShadows(VertexHelper& mesh, std::span<const Vector2> offsets) const {
    // Counted before the loop, since the mesh grows inside it.
    const int vertexCount = mesh.currentVertCount(), indexCount = mesh.currentIndexCount();
    mesh.ReserveVertexByMultiplier(offsets.size() + 1);
    std::vector<int>& indices = mesh.GetIndexs();
    for (int first = 0; const Vector2 offset : offsets) { // the top layer is copied, and becomes a shadow
        for (int i = first; i < first + vertexCount; ++i) {
            const UIVertex vertex = mesh.GetUIVertext(i);
            mesh.AddVert(vertex);
            mesh.SetUIVertex(
                {vertex.position + Vector3{offset.x, offset.y, 0}, shadowOf(vertex.color), vertex.uv0}, i);
        }
        first += vertexCount;
        // The first layer's indices serve as the pattern for each copy. With 4 vertices and two
        // offsets the copies start at 4 and 8: vertices 0 to 3 and 4 to 7 end as shadows, 8 to 11
        // as the graphic.
        for (int i = 0; i < indexCount; ++i) indices.push_back(first + indices[i]);
    }
}

void Outline::ModifyMesh(VertexHelper& mesh) {
    const auto [x, y] = effectDistance();
    addShadows(mesh, std::to_array<Vector2>({{x, y}, {x, -y}, {-x, y}, {-x, -y}}));
}

} // namespace OmbraEngine::UI
