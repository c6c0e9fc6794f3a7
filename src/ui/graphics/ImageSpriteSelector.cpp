/*
 * Sets the sprite of the image on its node by looking a name up in a list. The selection holds an
 * index, not the name, so spriteName reads whatever the list has at that place now. The image is
 * looked up at the first selection and reused afterwards.
 */
#include "ui/graphics/ImageSpriteSelector.h"

#include "engine/SceneNode.h"
#include "ui/graphics/Image.h"
#include "util/object/Box.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo ImageSpriteSelector::Type{
    describe<ImageSpriteSelector, ScriptBehaviour>("OmbraEngine.UI.ImageSpriteSelector")};
constinit TypeInfo ImageSpriteSelector::OneSprite::Type{
    describeValue<OneSprite>("OmbraEngine.UI.ImageSpriteSelector+OneSprite")};

std::span<const Field> ImageSpriteSelector::fields() {
    static constexpr Field all[]{
        stored<&ImageSpriteSelector::m_sprites>("Sprites"),
        stored<&ImageSpriteSelector::SpriteToTest>("SpriteToTest"),
    };
    return all;
}

std::optional<std::size_t> ImageSpriteSelector::indexOf(Name name) const {
    // A list that was never given counts as empty.
    for (std::size_t i = 0; m_sprites && i < m_sprites->size(); ++i)
        if ((*m_sprites)[i].name == name) return i;
    return std::nullopt;
}

Sprite* ImageSpriteSelector::GetSpriteByName(Name name) const {
    const std::optional<std::size_t> index = indexOf(name);
    return index ? Sprites()[*index].sprite.get() : nullptr;
}

ImageSpriteSelector::Name ImageSpriteSelector::spriteName() const {
    const std::optional<std::size_t> index = m_selection.index;
    // The list may have been replaced by a shorter one since the index was taken.
    if (!index || *index >= Sprites().size()) return "";
    return Sprites()[*index].name;
}

void ImageSpriteSelector::setSpriteName(Name name) {
    // The first call skips the comparison: with nothing selected the name already reads as empty,
    // and a first request for the empty name would otherwise leave the image's sprite in place.
    if (!m_selection.hasEverSet)
        m_selection.image = sceneNode()->GetComponent<Image>();
    else if (spriteName() == name.value_or(""))
        return;
    m_selection.hasEverSet = true;
    m_selection.index = indexOf(name);
    if (m_selection.image) m_selection.image->setSprite(GetSpriteByName(name));
}

} // namespace OmbraEngine::UI
