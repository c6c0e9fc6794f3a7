/*
 * Lends pooled players to sound requests and clears away what lies idle. RequestSound asks the
 * type for room, finds or loads the clip, takes an idle player and hangs it under the type's node.
 * When the player's life ends, its clip calls GiveBack, which hangs it under the pool again, so
 * the parent node tells idle players from lent ones. Update cleans up at intervals, one stale clip
 * at a time.
 */
#include "audio/clips/SoundCacheMan.h"

#include "audio/clips/SoundClip.h"
#include "audio/clips/SoundType.h"
#include "engine/Engine.h"
#include "host/StopGameCleaner.h"

#include <ranges>

using OmbraEngine::SceneNode;
using OmbraEngine::Transform;

constinit TypeInfo SoundCacheMan::Type{describe<SoundCacheMan, ScriptBehaviour>("SoundCacheMan")};

namespace {

constexpr int framesBetweenCleanups = 60;
constexpr const char* idleName = "sound";

Weak<SoundCacheMan> clipCache;

const bool clipsAreCleared = StopGameCleaner::Register([] {
    SoundCacheMan::ClearStaticState();
    SoundCacheMan::goPrefab = nullptr; // also of a game that has played no clip
});

} // namespace

SoundCacheMan& SoundCacheMan::Instance() {
    if (!clipCache) clipCache = SceneNode::Create("SoundMan")->AddComponent<SoundCacheMan>();
    return *clipCache;
}

void SoundCacheMan::ClearStaticState() {
    if (!clipCache) return;
    goPrefab = nullptr;
    // The exchange empties clipCache before the destruction begins, so nothing that runs during it
    // finds the old cache there.
    DestroyImmediate(std::exchange(clipCache, nullptr)->sceneNode());
}

// ---- Its nodes

void SoundCacheMan::Awake() {
    pool();
    clips();
}

Transform& SoundCacheMan::child(Weak<SceneNode>& node, const char* name) {
    if (!node) node = SceneNode::Create(name, transform());
    return *node->transform();
}

SoundType& SoundCacheMan::typeNamed(std::string_view name) {
    // An unknown name gets an empty entry here, which the next line fills through the reference. A
    // destroyed type reads as null too and takes the same way.
    Weak<SoundType>& type = m_SoundTypes[std::string(name)];
    if (!type) type = SceneNode::Create(std::string(name), transform())->AddComponent<SoundType>();
    return *type;
}

SoundClip& SoundCacheMan::clipNamed(std::string_view name) {
    Weak<SoundClip>& known = m_SoundClips[std::string(name)];
    if (known) return *known;
    SceneNode& node = *SceneNode::Create(std::string(name), &clips());
    SoundClip& clip = *node.AddComponent<SoundClip>();
    // Entered before the load begins, so that a second request for the name finds this clip and
    // doesn't load it twice.
    known = &clip;
    node.SetActive(false);
    clip.load(std::string(name));
    return clip;
}

SoundOne& SoundCacheMan::idlePlayer() {
    // Searched from the back, the end that trimPool spares. Players that can't serve again are
    // passed over and stay in the pool.
    for (const Ref<SceneNode>& idle : pool().children() | std::views::reverse)
        if (SoundOne& player = *idle->getOrAddComponent<SoundOne>(); player.canServeAgain()) return player;
    // A new player has no place in the pool: RequestSound hangs it straight under its type.
    SceneNode& node = goPrefab ? *as<SceneNode>(Instantiate(goPrefab.get())) : *SceneNode::Create();
    node.setName(idleName);
    return *node.getOrAddComponent<SoundOne>();
}

// ---- Players

SoundOne* SoundCacheMan::RequestSound(std::string_view name, std::string_view soundType,
                                      std::int32_t priority) {
    SoundType& type = typeNamed(soundType);
    // Asked before the clip is looked up, so a request that the type refuses loads nothing.
    if (!type.makeRoomFor(priority)) return nullptr;
    SoundClip& clip = clipNamed(name);

    SoundOne& player = idlePlayer();
    // This must precede touch, since it clears the last life together with its end handler, and
    // touch sets the new one.
    player.handOut(priority);
    player.setMute(type.mute());
    player.m_type = soundType;
    player.transform()->setParent(type.transform());
    player.sceneNode()->SetActive(true);
    if (clip.touch(player)) return &player;
    // A refused player has no end handler yet, so nobody else would bring it back to the pool.
    GiveBack(player);
    return nullptr;
}

void SoundCacheMan::GiveBack(SoundOne& player) {
    player.setName(idleName);
    player.transform()->setParent(&pool());
    player.sceneNode()->SetActive(false);
}

// Only the name is forgotten. The old clip keeps its node and its players until it is stale and
// freeOneClip destroys it.
void SoundCacheMan::RemoveSound(std::string_view name) { m_SoundClips.erase(std::string(name)); }

// ---- Types

bool SoundCacheMan::GetMute(std::string_view soundType) { return typeNamed(soundType).mute(); }

void SoundCacheMan::SetMute(std::string_view soundType, bool mute, bool instant) {
    typeNamed(soundType).setMute(mute, instant);
}

void SoundCacheMan::SetVolumeMaxCount(std::string_view soundType, std::int32_t maxCount) {
    typeNamed(soundType).maxCount = maxCount;
}

// ---- The cleanup

void SoundCacheMan::setMaxUnusedSoundCount(std::int32_t count) {
    if (count >= 1) m_maxUnusedSoundone = count;
}

void SoundCacheMan::Update() {
    // Runs in frames 0, 60, 120 and so on.
    if (OmbraEngine::Engine::current().time.frameCount % framesBetweenCleanups != 0) return;
    freeOneClip();
    trimPool();
}

void SoundCacheMan::freeOneClip() {
    for (const Ref<SceneNode>& node : clips().children()) {
        const SoundClip* clip = node->GetComponent<SoundClip>();
        if (!clip || !clip->isStale()) continue;
        // After RemoveSound the name stands for a newer one.
        if (const auto known = m_SoundClips.find(clip->clipName());
            known != m_SoundClips.end() && known->second == clip)
            m_SoundClips.erase(known);
        // Returns at once, because the destruction changes the list of children that the loop is
        // walking.
        return DestroyImmediate(node.get());
    }
}

// At once: a player that is doomed must not be handed out later in this frame.
void SoundCacheMan::trimPool() {
    // A copy, since each destruction takes a node out of the pool's own list.
    const std::vector<Ref<SceneNode>> idle = pool().children();
    // With 13 idle nodes and a limit of 10, the first three go. With 8 the signed difference is -2
    // and the loop doesn't run.
    for (std::ptrdiff_t i = 0; i < std::ssize(idle) - m_maxUnusedSoundone; ++i)
        DestroyImmediate(idle[i].get());
}
