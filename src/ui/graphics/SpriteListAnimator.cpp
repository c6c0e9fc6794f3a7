/*
 * Shows the matching sprites one after another, working out the frame from the game's time and not
 * from a counter. Refresh picks the frames from the list and shows one at once, and LateUpdate
 * goes on from there. List and image are looked up when first needed and held weakly, so a lost
 * one is looked up again.
 */
#include "ui/graphics/SpriteListAnimator.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "ui/graphics/Image.h"
#include "util/Numbers.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo SpriteListAnimator::Type{
    describe<SpriteListAnimator, ScriptBehaviour>("SpriteListAnimator")};

std::span<const Field> SpriteListAnimator::fields() {
    static constexpr Field all[]{
        stored<&SpriteListAnimator::fps>("m_fps"),
        stored<&SpriteListAnimator::spriteNamePrefix>("m_spriteNamePrefix"),
        stored<&SpriteListAnimator::m_spriteList>("m_spriteList"),
    };
    return all;
}

SpriteList& SpriteListAnimator::list() {
    if (!m_spriteList) m_spriteList = sceneNode()->GetComponent<SpriteList>();
    return m_spriteList ? *m_spriteList
                        : throw NullReferenceException("the animator's node has no sprite list");
}

void SpriteListAnimator::Refresh() {
    const std::vector<SpriteList::OneSprite>& entries = list().sprites();
    const std::string prefix = spriteNamePrefix.value_or("");
    m_frames.clear();
    for (const SpriteList::OneSprite& entry : entries)
        if (entry.name.value_or("").starts_with(prefix)) m_frames.push_back(entry.sprite);
    UpdateCurrentFrame();
}

void SpriteListAnimator::RefreshAndPlay() {
    Refresh();
    // Comes after Refresh, whose frame update may just have switched the animator off.
    setEnabled(true);
}

void SpriteListAnimator::UpdateCurrentFrame() {
    // At 10 frames a second and a time of 2.5 the count is 25, and with 4 frames number 25 % 4 = 1
    // is shown. A negative rate stays at frame 0.
    const std::size_t played = fps > 0 ? toInteger<std::size_t>(Engine::current().time.time * fps) : 0;
    if (!m_image) m_image = sceneNode()->GetComponent<UI::Image>();
    if (m_image) m_image->setSprite(m_frames.empty() ? nullptr : m_frames[played % m_frames.size()].get());
    if (m_frames.empty() || fps == 0) setEnabled(false);
}
