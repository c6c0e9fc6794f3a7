#pragma once

#include "ui/graphics/SpriteList.h"

namespace OmbraEngine::UI {
class Image;
}

// Plays those sprites of the list on its node whose names begin with a prefix, on the image of that node and
// by the game's time. With no frames, or at a rate of 0, it switches itself off.
class SpriteListAnimator final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float fps = 0;
    std::optional<std::string> spriteNamePrefix; // counts from the next Refresh on

    // These throw when the node has no list.
    void Refresh(); // picks the frames anew
    void RefreshAndPlay();
    void ReplaceSpriteList(const SpriteList& other) { list().takeSpritesOf(other); }

    void OnEnable() override { Refresh(); }
    void LateUpdate() override { UpdateCurrentFrame(); }

private:
    SpriteList& list();
    void UpdateCurrentFrame();

    Weak<SpriteList> m_spriteList;
    Weak<OmbraEngine::UI::Image> m_image;
    std::vector<Ref<OmbraEngine::Sprite>> m_frames;
};
