#pragma once

#include "engine/ScriptBehaviour.h"
#include "ui/graphics/NamedSprite.h"

// Named sprites, the frames of one or more animations.
class SpriteList final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct OneSprite : OmbraEngine::UI::NamedSprite {
        static TypeInfo Type;
    };

    const std::vector<OneSprite>& sprites() const { return OmbraEngine::UI::givenEntries(m_sprites); }
    void setSprites(std::vector<OneSprite> sprites) { m_sprites = std::move(sprites); }
    void takeSpritesOf(const SpriteList& other) { m_sprites = other.m_sprites; }

private:
    std::optional<std::vector<OneSprite>> m_sprites;
    std::string m_sourceGUID; // saved data has it, nobody reads it
};
