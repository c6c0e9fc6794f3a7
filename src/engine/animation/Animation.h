#pragma once

#include "engine/UIListener.h"
#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/AnimationState.h"

namespace OmbraEngine {

enum class AnimationCullingType { AlwaysAnimate, OnlyIfVisible };
enum class AnimationPlayMode { StopLayer, StopAll };
enum class AnimationQueueMode { AfterOthers, Now };

// Plays, blends and queues clips by their names. Being told to play a name that it lacks is a warning.
// Everything stops when its node becomes inactive; while only the component is off, everything waits. So it
// does while its node alone is hidden below a driver who is on.
class Animation final : public AnimationPlayer, public UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using PlayMode = AnimationPlayMode;
    using QueueMode = AnimationQueueMode;
    static constexpr float usualFade = 0.3f;

    Ref<AnimationClip> clip; // the default one
    bool playAutomatically = true;

    WrapMode wrapMode() const { return m_wrapMode; } // for clips that have none of their own
    void setWrapMode(WrapMode mode);                 // and for all states that are there

    // A state for each clip. One of the same name is replaced.
    void AddClip(AnimationClip* clip, std::string_view name);
    void AddClip(AnimationClip* clip, std::string_view name, int firstFrame, int lastFrame,
                 bool addLoopFrame = false);
    void RemoveClip(const AnimationClip* clip);
    void RemoveClip(std::string_view name);
    int GetClipCount() const;
    AnimationClip* GetClip(std::string_view name) const;
    AnimationState* State(std::string_view name) const; // null when there is none
    const std::vector<Ref<AnimationState>>& states() const { return m_states; }

    // A state that is playing goes on. The others of its layer end, or all, and so do those that wait there.
    bool Play(PlayMode mode = PlayMode::StopLayer); // the default clip
    bool Play(std::string_view name, PlayMode mode = PlayMode::StopLayer);
    void CrossFade(std::string_view name, float fadeLength = usualFade, PlayMode mode = PlayMode::StopLayer);
    void Blend(std::string_view name, float targetWeight = 1, float fadeLength = usualFade); // others go on

    // These give a copy of the state, which goes when it has played.
    AnimationState* QueuedPlay(std::string_view name, QueueMode queue = QueueMode::AfterOthers,
                               PlayMode mode = PlayMode::StopLayer);
    AnimationState* QueuedCrossFade(std::string_view name, float fadeLength = usualFade,
                                    QueueMode queue = QueueMode::AfterOthers,
                                    PlayMode mode = PlayMode::StopLayer);

    // A name stands for its state and the queued copies of it. What stops is rewound.
    void Stop();
    void Stop(std::string_view name);
    void Rewind();
    void Rewind(std::string_view name);
    bool isPlaying() const;
    bool IsPlaying(std::string_view name) const;

    // Whoever looks for one on his node or below. He is told when one there is switched on or gets a clip,
    // and when one comes there.
    class Seeker {
    public:
        virtual void onAnimationNews() = 0;

    protected:
        ~Seeker() = default;
    };

    // Who plays it by a plan of his own, on its node or above. Once both were hidden, it has none.
    NotCopied<Weak<Behaviour>> driver;
    int timesHidden() const { return m_timesHidden; } // its node became inactive, which stopped all

    void SynchronizeLayer(int layer); // from now on its states keep the same normalised time
    void Sample();                    // writes the present pose

    // Only recorded.
    bool animatePhysics = false;
    AnimationCullingType cullingType = AnimationCullingType::AlwaysAnimate;
    Bounds localBounds;

    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    void advance(const Time& time, Notices& notices) override;
    void letGo() override;

private:
    // A clone has the same clips under the same names, at rest.
    struct States : std::vector<Ref<AnimationState>> {
        States() = default;
        States(const States&) = delete;
        States& operator=(const States& other);
    };

    void onParentChanged() override { tellSeekers(); }
    void tellSeekers() const;
    bool isDriven() const;
    void hide();
    static bool goesBy(const AnimationState& state, std::string_view name);
    AnimationState* stateToPlay(std::string_view name) const;
    AnimationState* defaultState();
    void switchTo(AnimationState& state, float fadeLength, PlayMode mode, bool endsQueue);
    void startQueued();
    template <class Which> void synchronize(Which which);
    template <class Which> void remove(Which which);
    void removeSpentCopies();

    States m_states;
    std::vector<Ref<AnimationClip>> m_loadedClips; // until their names are known
    std::vector<int> m_synchronized;
    WrapMode m_wrapMode = WrapMode::Default;
    int m_timesHidden = 0;
    bool m_waits = false; // to be shown again
};

} // namespace OmbraEngine
