/*
 * Finds animation clips by name, or the path under which a clip lies. The serialised lists are
 * turned into two maps at the first lookup, and later lookups search only those. After
 * ConvertClipInfoToMap the maps are the sole holders of the data, and CopyClip has to take that
 * into account. Missing clips are reported through Message_EmptyClip, which remembers the names it
 * has seen.
 */
#include "animation/AnimationClipList.h"

#include "engine/Log.h"
#include "host/StopGameCleaner.h"
#include "util/StringUtility.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraAssist {

namespace {
// Only the registration during static initialisation matters; the value isn't read here.
const bool clipListIsCleared = StopGameCleaner::Register(AnimationClipList::ClearStaticState);
}

constinit TypeInfo AnimationClipList::Type{
    describe<AnimationClipList, ScriptBehaviour>("OmbraAssist.AnimationClipList")};

std::span<const Field> AnimationClipList::fields() {
    static constexpr Field all[]{
        stored<&AnimationClipList::moveSpeedConfig>("moveSpeedConfig"),
        stored<&AnimationClipList::m_Clips>("m_Clips"),
        stored<&AnimationClipList::m_ClipPaths>("m_ClipPaths"),
    };
    return all;
}

std::span<const Field> AnimationClipList::OneAnimationClip::fields() {
    static constexpr Field all[]{stored<&OneAnimationClip::clip>("clip")};
    return all;
}

std::span<const Field> AnimationClipList::OneAnimationPath::fields() {
    static constexpr Field all[]{
        stored<&OneAnimationPath::name>("name"),
        stored<&OneAnimationPath::path>("path"),
        stored<&OneAnimationPath::length>("length"),
        stored<&OneAnimationPath::isLoop>("isLoop"),
    };
    return all;
}

// Builds each map only while it is unset, so later changes to a list don't reach a map that
// exists. Of entries with the same key the first one wins, and the others are logged.
void AnimationClipList::buildMaps() {
    if (!m_run.clipMap) {
        m_run.clipMap.emplace();
        for (const auto& [clip] : m_Clips) {
            if (!clip) continue;
            // Find searches for the name just as it is given, so callers have to pass it in this
            // unified form.
            const std::string key = StringUtility::UnifyPath(clip->name().value_or(""));
            if (!m_run.clipMap->try_emplace(key, clip).second)
                Log::warning(fmt::format("duplicated clip name '{}' in AnimationClip on: {}", key,
                                         name().value_or("")));
        }
    }
    if (!m_run.pathMap) {
        m_run.pathMap.emplace();
        for (const OneAnimationPath& entry : m_ClipPaths)
            if (!m_run.pathMap->try_emplace(entry.name, entry).second)
                Log::warning(fmt::format("duplicated clip path with name '{}' in AnimationClip on: {}",
                                         entry.name, name().value_or("")));
    }
}

AnimationClip* AnimationClipList::Find(std::string_view clipName) {
    buildMaps();
    const auto found = m_run.clipMap->find(clipName);
    return found != m_run.clipMap->end() && found->second ? found->second.get() : nullptr;
}

// The pointer leads into pathMap, so it must not be kept beyond a CopyClip into this list. An
// entry with an empty path counts as not found.
const AnimationClipList::OneAnimationPath* AnimationClipList::FindPathInfo(std::string_view clipName) {
    buildMaps();
    const auto found = m_run.pathMap->find(clipName);
    return found != m_run.pathMap->end() && !found->second.path.empty() ? &found->second : nullptr;
}

std::string AnimationClipList::FindPath(std::string_view clipName) {
    const OneAnimationPath* info = FindPathInfo(clipName);
    return info ? info->path : "";
}

std::pair<AnimationClip*, std::optional<std::string>>
AnimationClipList::FindClipOrPath(std::string_view clipName) {
    // No path at all means that the clip was found. Without a clip the path is set, but empty if
    // that isn't known either.
    if (AnimationClip* clip = Find(clipName)) return {clip, std::nullopt};
    return {nullptr, FindPath(clipName)};
}

void AnimationClipList::ConvertClipInfoToMap() {
    // Has to come before the lists are cleared, or their entries would be lost.
    buildMaps();
    m_Clips.clear();
    m_ClipPaths.clear();
    m_run.isConverted = true;
}

void AnimationClipList::CopyClip(const AnimationClipList& source) {
    m_Clips = source.m_Clips;
    m_ClipPaths = source.m_ClipPaths;
    // May be unset, in which case the first lookup builds it from the copied paths.
    m_run.pathMap = source.m_run.pathMap;
    m_run.isConverted = source.m_run.isConverted;
    if (m_run.isConverted) m_run.clipMap = source.m_run.clipMap; // its clips are nowhere else
}

void AnimationClipList::Message_EmptyClip(std::string_view clipName) {
    // The name is recorded even while isSuppressLog is on, so it stays silent after that is turned
    // off.
    if (LogEmptyClip && m_run.loggedEmptyClips.emplace(clipName).second && !isSuppressLog)
        Log::warning(fmt::format("Empty AnimationClip: {}  @ {}", clipName, name().value_or("")));
}

// Lets go of the clips. The paths hold only text and numbers, so they stay.
void AnimationClipList::letGo() {
    m_Clips.clear();
    m_run.clipMap.reset();
}

} // namespace OmbraAssist
