#pragma once

#include "animation/MoveSpeedConfig.h"
#include "engine/ScriptBehaviour.h"
#include "engine/animation/AnimationClip.h"
#include "util/object/OwnRef.h"

#include <map>
#include <set>

namespace OmbraAssist {

// The clips of a model, for the scripts: those that are loaded, and where the others lie.
class AnimationClipList final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using AnimationClip = OmbraEngine::AnimationClip;

    struct OneAnimationClip {
        static std::span<const Field> fields();
        Ref<AnimationClip> clip;
    };
    struct OneAnimationPath {
        static std::span<const Field> fields();
        std::string name, path;
        float length = 0;
        bool isLoop = false;
    };

    OwnRef<MoveSpeedConfig> moveSpeedConfig = make<MoveSpeedConfig>(1.2f, 3.2f);
    int animationClipCacheKey() const { return m_run.cacheKey; } // only recorded
    void setAnimationClipCacheKey(int key) { m_run.cacheKey = key; }

    // A loaded clip goes by its name in lower case, a path by its name as stored.
    AnimationClip* Find(std::string_view clipName);
    AnimationClip* FindInEditor(std::string_view clipName) { return Find(clipName); }
    std::string FindPath(std::string_view clipName); // empty when there is none
    std::pair<AnimationClip*, std::optional<std::string>> FindClipOrPath(std::string_view clipName);
    const OneAnimationPath* FindPathInfo(std::string_view clipName); // null without a path

    void ConvertClipInfoToMap(); // and drops the lists
    void CopyClip(const AnimationClipList& source);

    // A warning, once for each name, while LogEmptyClip is on and isSuppressLog isn't.
    void Message_EmptyClip(std::string_view name);
    static inline bool LogEmptyClip = false, isSuppressLog = false;
    static void ClearStaticState() { isSuppressLog = false; }

protected:
    void letGo() override;

private:
    template <class V> using ByName = std::optional<std::map<std::string, V, std::less<>>>;
    struct Run {
        ByName<Ref<AnimationClip>> clipMap;
        ByName<OneAnimationPath> pathMap;
        std::set<std::string, std::less<>> loggedEmptyClips;
        int cacheKey = -1;
        bool isConverted = false;
    };

    void buildMaps();

    std::vector<OneAnimationClip> m_Clips;
    std::vector<OneAnimationPath> m_ClipPaths;
    NotCopied<Run> m_run;
};

} // namespace OmbraAssist
