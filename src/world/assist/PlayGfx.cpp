#include "world/assist/PlayGfx.h"

#include "effects/FxCacheMan.h"
#include "engine/Log.h"
#include "ui/graphics/RendererView.h"
#include "util/StringUtility.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraAssist {

constexpr Message gfxMessages[]{message<&PlayGfx::Play>("Play"), message<&PlayGfx::Stop>("Stop")};
constinit TypeInfo PlayGfx::Type{
    describe<PlayGfx, ScriptBehaviour, EndsWithEffect, PlaysEffect>("OmbraAssist.PlayGfx", gfxMessages)};

std::span<const Field> PlayGfx::fields() {
    static constexpr Field all[]{
        stored<&PlayGfx::GfxPath>("m_GfxPath"),
        stored<&PlayGfx::Duration>("m_Duration"),
        stored<&PlayGfx::PlayOnStart>("m_PlayOnStart"),
    };
    return all;
}

void PlayGfx::Awake() {
    if (GfxPath) GfxPath = StringUtility::UnifyPath(*GfxPath);
    takeOverFromOriginal();
}

// A clone of a model that glows has a copy of the glow. That belongs to no pool and would never end, so the
// clone gets a glow of its own.
void PlayGfx::takeOverFromOriginal() {
    if (m_player == m_own) return; // played while its node was hidden
    const bool isCopy = m_player && !m_player->IsPlaying();
    Stop();
    if (isCopy && (!PlayOnStart || !enabled())) Play();
}

void PlayGfx::OnEnable() {
    if (PlayOnStart) Play();
}

// An effect that plays itself would never come to an end.
bool PlayGfx::isPartOfItself() const {
    const SceneNode* above = sceneNode()->parent();
    if (!above) return false;
    const auto playsIt = [&](const FxOne* player) { return player->IsPlaying() && player->mName == GfxPath; };
    return std::ranges::any_of(above->GetComponentsInParent<FxOne>(true), playsIt);
}

FxOne* PlayGfx::Play() {
    Stop();
    const SceneNode& node = *sceneNode(); // a script that heard of the stop may have destroyed it
    if (!GfxPath || node.isDying()) return nullptr;
    if (isPartOfItself()) {
        Log::error(fmt::format("{} can't play the effect {}, which it is a part of", ToString(), *GfxPath));
        return nullptr;
    }
    bool inCache;
    FxOne* player = FxCacheMan::Instance().RequestFxEx(*GfxPath, -1, inCache, &node);
    if (!player) return nullptr;
    player->transform()->SetParent(node.transform(), false);
    player->sceneNode()->setLayer(node.layer());

    // Its life may end before Play2 returns, and then it serves somebody else.
    m_player = m_own = Weak(player);
    m_onBegin = player->AddBeginPlayEventHander([self = Weak(this)](SceneNode&) {
        if (self) self->showInWindow();
    });
    player->AddEndHandler([self = Weak(this)](FxOne& ended, bool) {
        if (self && self->fxOne() == &ended) self->m_player = nullptr;
    });
    player->Play2(Duration, FxCacheMan::lodLevel(), FxPlayFlags::None);
    return fxOne();
}

void PlayGfx::showInWindow() {
    if (auto* view = sceneNode()->GetComponent<UI::RendererView>()) view->Refresh();
}

void PlayGfx::Stop() {
    FxOne* player = std::exchange(m_player, {}).get();
    if (!player) return;
    if (player == m_own.get()) {
        player->RemoveBeginPlayEventHander(m_onBegin);
        player->Stop();
    } else if (!player->IsPlaying()) { // else it is the original's, which hangs elsewhere
        DestroyImmediate(player->sceneNode());
    }
}

void PlayGfx::ContextMenu_Play() { StartRoutine(playLater()); }

Routine PlayGfx::playLater() {
    co_await seconds(0.5f);
    Play();
}

} // namespace OmbraAssist
