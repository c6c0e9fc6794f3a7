#pragma once

#include "ui/graphics/Image.h"
#include "ui/text/LoadedPictures.h"
#include "util/text/HyperMarkup.h"

namespace OmbraEngine::UI {

// The pictures of a hyper text: an image each, on a node below it. The next text uses the same nodes.
class InlinePictures {
public:
    // In place of those before. Each is empty until its asset arrives: a texture, or a node with a sprite
    // list.
    void make(std::vector<HyperMarkup::Picture> pictures, Graphic& text, const PictureLoader& loader,
              SceneNode* nodeTemplate);
    void release(); // all that was ever loaded

    void tint(std::size_t index, Color factor); // of its own colour

    // By its lower left corner, from an anchor. One without a place is hidden, though only by switchOnAndOff.
    void place(std::size_t index, std::optional<Vector2> corner, Vector2 anchor);
    void switchOnAndOff();

private:
    struct Slot {
        Weak<Image> image;
        Color color;
        bool hasPlace = true;
    };
    Image* imageAt(std::size_t index) const;
    Image& prepareSlot(std::size_t index, Graphic& text, SceneNode* nodeTemplate);
    void show(Image& image, const HyperMarkup::Picture& picture, EngineObject& asset);
    void dropSprites();

    std::vector<Slot> m_slots;
    NotCopied<std::vector<Ref<Sprite>>> m_sprites; // made here, of loaded textures
    NotCopied<LoadedPictures> m_loaded;
};

} // namespace OmbraEngine::UI
