/*
 * Loads one audio clip and lends it to players, counting how many have it. A player that comes
 * during the load is queued, and onLoaded gives it the clip or ends its life. The end handler set
 * in touch leads back to onPlayerEnded, which lowers the count and returns the player to the
 * cache.
 */
#include "audio/clips/SoundClip.h"

#include "assets/ResourceManager.h"
#include "audio/clips/SoundCacheMan.h"
#include "engine/Engine.h"

constinit TypeInfo SoundClip::Type{describe<SoundClip, ScriptBehaviour>("SoundClip")};

namespace {

double gameTime() { return OmbraEngine::Engine::current().time.time; }

} // namespace

// The load and the players hold the clip even when it has been destroyed, so that they all come to their end.
void SoundClip::load(std::string name) {
    m_name = std::move(name);
    m_loading = true;
    AssetUtility::ResourceManager::Instance().AsyncLoadResourceAndCleanUp(
        m_name, {}, [clip = Ref<SoundClip>(this)](EngineObject* asset) { clip->onLoaded(asset); });
}

void SoundClip::onLoaded(EngineObject* asset) {
    m_loading = false;
    // A destroyed clip keeps no asset, so the players that waited for it are ended below.
    if (!destroyed()) m_clip = as<OmbraEngine::AudioClip>(asset);
    while (!m_deferGetSounds.empty()) { // one by one, since the end of one may end the others
        const Ref<SoundOne> player = m_deferGetSounds.front().get();
        m_deferGetSounds.erase(m_deferGetSounds.begin());
        if (player) m_clip ? player->takeClip(*m_clip) : player->endLife(false);
    }
}

bool SoundClip::touch(SoundOne& player) {
    // After a loan at 5.0, a request at 5.1 is refused and one at 5.3 passes. A refusal doesn't
    // restart the gap, since the time is noted only on success.
    if (gameTime() - m_lastTouchTime < m_touchGap || m_usedCount >= m_maxInstanceCount) return false;
    if (!m_loading && !m_clip) return false;

    player.setName(m_name);
    OmbraEngine::Transform& place = *player.transform();
    // A player used before may still have the placement of its last sound.
    place.setLocalPosition({});
    place.setLocalRotation(OmbraEngine::Quaternion::identity());
    place.setLocalScale(OmbraEngine::Vector3::one());

    // The player was just handed out and isn't playing, so takeClip sets the clip without starting
    // it.
    m_loading ? m_deferGetSounds.push_back(&player) : player.takeClip(*m_clip);
    player.SetEndHandler(std::bind_front(&SoundClip::onPlayerEnded, Ref<SoundClip>(this)));
    ++m_usedCount;
    m_lastTouchTime = gameTime();
    return true;
}

void SoundClip::onPlayerEnded(SoundOne& player, bool gone) {
    --m_usedCount;
    m_lastReleaseTime = gameTime();
    std::erase(m_deferGetSounds, &player);
    // A player that is gone must not enter the pool.
    if (!gone) SoundCacheMan::Instance().GiveBack(player);
}

// After a last release at 30, the clip is stale only once the time is past 40.
bool SoundClip::isStale() const { return m_usedCount == 0 && gameTime() - m_lastReleaseTime > m_keptFor; }
