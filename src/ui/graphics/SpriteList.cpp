/*
 * Registers two types, the component and its entry value OneSprite, and lists what the component
 * stores: the sprites and the source GUID.
 */
#include "ui/graphics/SpriteList.h"

#include "util/object/Box.h"
#include "util/object/Field.h"

constinit TypeInfo SpriteList::Type{describe<SpriteList, OmbraEngine::ScriptBehaviour>("SpriteList")};
constinit TypeInfo SpriteList::OneSprite::Type{describeValue<OneSprite>("SpriteList+OneSprite")};

std::span<const Field> SpriteList::fields() {
    static constexpr Field all[]{
        stored<&SpriteList::m_sprites>("m_sprites"),
        stored<&SpriteList::m_sourceGUID>("m_sourceGUID"),
    };
    return all;
}
