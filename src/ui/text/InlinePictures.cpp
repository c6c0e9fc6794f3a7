/*
 * Keeps an image node for each picture of a text and fills it once its asset has been loaded.
 * Making the pictures reuses the nodes of the previous ones and starts the loads, whose callbacks
 * show a texture as a sprite or the sprite list of a node as an animation. Placing moves an image
 * and notes whether it has a place at all, and switching nodes on or off is a separate, later
 * step. Sprites made from textures belong to this object, which destroys them before it makes new
 * pictures and on release.
 */
#include "ui/text/InlinePictures.h"

#include "engine/SceneNode.h"
#include "ui/graphics/SpriteListAnimator.h"

namespace OmbraEngine::UI {

namespace {

Image* newImage(Transform* parent, SceneNode* nodeTemplate) {
    SceneNode* node = nodeTemplate ? as<SceneNode>(EngineObject::Instantiate(nodeTemplate, parent, false))
                                   : SceneNode::Create({}, parent);
    node->setName("HyperImage");
    return node->getOrAddComponent<Image>();
}

void animate(SceneNode& node, const SpriteList& frames, const HyperMarkup::Picture& picture) {
    node.getOrAddComponent<SpriteList>()->takeSpritesOf(frames);
    SpriteListAnimator& animator = *node.getOrAddComponent<SpriteListAnimator>();
    animator.fps = static_cast<float>(picture.fps);
    animator.spriteNamePrefix = picture.prefix;
    // prepareSlot has disabled the animator of a reused node, so it must be enabled again.
    animator.setEnabled(true);
    animator.Refresh();
}

} // namespace

void InlinePictures::make(std::vector<HyperMarkup::Picture> pictures, Graphic& text,
                          const PictureLoader& loader, SceneNode* nodeTemplate) {
    // A load still under way for the previous pictures would otherwise put its asset into a node
    // that now stands for another picture.
    m_loaded.ignorePending();
    dropSprites();
    // From the last, so that no sibling must move up.
    for (; m_slots.size() > pictures.size(); m_slots.pop_back())
        if (const Image* image = m_slots.back().image.get()) EngineObject::Destroy(image->sceneNode());
    m_slots.resize(pictures.size());

    for (std::size_t i = 0; i < pictures.size(); ++i) {
        const HyperMarkup::Picture& picture = pictures[i];
        Image& image = prepareSlot(i, text, nodeTemplate);
        // The top byte is filled in, so that 0x3366CC becomes 0xFF3366CC.
        m_slots.at(i) = {&image, Color::ColorFromInt(0xFF000000 | picture.rgb)};
        const Vector2 anchor = text.rectTransform()->pivot(),
                      size{float(picture.width), float(picture.height)};
        image.rectTransform()->setPlacement({anchor, anchor, {0, 0}, {}, size});
        // The image may be gone when the asset arrives, hence the weak reference. The picture is
        // captured as a copy, because the list it comes from ends with this call.
        m_loaded.load(loader, picture.path, [this, image = Weak(&image), picture](EngineObject& asset) {
            if (image) show(*image, picture, asset);
        });
    }
}

Image& InlinePictures::prepareSlot(std::size_t index, Graphic& text, SceneNode* nodeTemplate) {
    Image* image = imageAt(index);
    // A slot that was just added has no image yet; the others keep theirs, with its node and
    // components.
    if (!image) image = newImage(text.transform(), nodeTemplate);
    if (auto* animator = image->sceneNode()->GetComponent<SpriteListAnimator>()) animator->setEnabled(false);
    // A reused image would show the previous picture until the new asset arrives.
    image->setSprite(nullptr);
    image->raycastTarget = text.raycastTarget;
    image->transform()->SetParent(text.transform(), false);
    image->sceneNode()->SetActive(true);
    return *image;
}

void InlinePictures::show(Image& image, const HyperMarkup::Picture& picture, EngineObject& asset) {
    // An asset that is neither a texture nor a node with a sprite list leaves the image without a
    // sprite.
    if (auto* texture = as<Texture2D>(&asset)) {
        const Rect whole{0, 0, float(texture->width()), float(texture->height())};
        image.setSprite(m_sprites.emplace_back(Sprite::Create(texture, whole, {0.5f, 0.5f})).get());
    } else if (const auto* node = as<SceneNode>(&asset)) {
        if (const auto* frames = node->GetComponent<SpriteList>())
            animate(*image.sceneNode(), *frames, picture);
    }
}

void InlinePictures::dropSprites() {
    for (const Ref<Sprite>& sprite : m_sprites) EngineObject::DestroyImmediate(sprite.get(), true);
    m_sprites.clear();
}

void InlinePictures::release() {
    dropSprites();
    m_loaded.releaseAll();
}

Image* InlinePictures::imageAt(std::size_t index) const {
    return index < m_slots.size() ? m_slots[index].image.get() : nullptr;
}

void InlinePictures::tint(std::size_t index, Color factor) {
    // The factor applies to the slot's own colour and not to the one in view, so tints don't pile
    // up: 0.8 at a factor of 0.5 shows 0.4, and at 1 it is 0.8 again.
    if (Image* image = imageAt(index)) image->setColor(m_slots[index].color * factor);
}

void InlinePictures::place(std::size_t index, std::optional<Vector2> corner, Vector2 anchor) {
    Image* image = imageAt(index);
    if (!image) return;
    // A picture that was cut off keeps its old position and is only marked, for switchOnAndOff to
    // hide it.
    m_slots[index].hasPlace = corner.has_value();
    if (!corner) return;
    RectTransform::Placement placement = image->rectTransform()->placement();
    // With both anchors on the text's pivot, where the mesh has its origin, a corner of the mesh
    // serves as the position without conversion.
    placement.anchorMin = placement.anchorMax = anchor;
    placement.anchoredPosition = *corner;
    image->rectTransform()->setPlacement(placement);
}

void InlinePictures::switchOnAndOff() {
    // This stays apart from place, which is called while the text's mesh is being built.
    for (std::size_t i = 0; i < m_slots.size(); ++i)
        if (const Image* image = imageAt(i)) image->sceneNode()->SetActive(m_slots[i].hasPlace);
}

} // namespace OmbraEngine::UI
