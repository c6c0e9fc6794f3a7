#pragma once

#include "engine/ScriptBehaviour.h"
#include "ui/graphics/NamedSprite.h"

namespace OmbraEngine::UI {

class Image;

// Switches the image of its node between named sprites. Of several with one name the first counts.
class ImageSpriteSelector final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct OneSprite : NamedSprite {
        static TypeInfo Type;
    };
    using Name = std::optional<std::string_view>;

    const std::vector<OneSprite>& Sprites() const { return givenEntries(m_sprites); }
    void setSprites(std::vector<OneSprite> sprites) { m_sprites = std::move(sprites); } // the image stays
    std::optional<std::string> SpriteToTest;

    Name spriteName() const;       // of the entry at the selected place; empty without one
    void setSpriteName(Name name); // an unknown one leaves the image without a sprite
    Sprite* GetSpriteByName(Name name) const;

private:
    std::optional<std::size_t> indexOf(Name name) const;

    std::optional<std::vector<OneSprite>> m_sprites;

    struct Selection {
        bool hasEverSet = false;
        Weak<Image> image; // as it was found the first time
        std::optional<std::size_t> index;
    };
    BeginsAnew<Selection> m_selection;
};

} // namespace OmbraEngine::UI
