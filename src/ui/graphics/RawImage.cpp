/*
 * Draws one texture as a single rectangle, with m_uvRect choosing the part that is shown. A change
 * of texture marks both vertices and material dirty, and OnPopulateMesh fills the mesh from the
 * pixel-adjusted rectangle.
 */
#include "ui/graphics/RawImage.h"

#include "ui/graphics/VertexHelper.h"
#include "util/math/Stored.h"

namespace OmbraEngine::UI {

constinit TypeInfo RawImage::Type{describe<RawImage, MaskableGraphic>("OmbraEngine.UI.RawImage")};

std::span<const Field> RawImage::fields() {
    static constexpr Field all[]{
        stored<&RawImage::m_texture>("texture"),
        stored<&RawImage::m_uvRect>("uvRect"),
    };
    return all;
}

void RawImage::setTexture(Texture* texture) {
    if (std::exchange(m_texture, texture) == texture) return;
    SetVerticesDirty();
    SetMaterialDirty();
}

void RawImage::sayFarewell() {
    MaskableGraphic::sayFarewell();
    setTexture(nullptr);
}

void RawImage::SetNativeSize() {
    const Texture* shown = mainTexture();
    if (isNull(shown)) return;
    // A texture of 200 by 100 with a uvRect 0.5 wide and 1 high gives a size of 100 by 100.
    resizeTo({std::round(float(shown->width()) * m_uvRect.width),
              std::round(float(shown->height()) * m_uvRect.height)});
}

void RawImage::OnPopulateMesh(VertexHelper& mesh) {
    mesh.addRectangle(GetPixelAdjustedRect(), color().toColor32(), m_uvRect);
}

} // namespace OmbraEngine::UI
