#pragma once

#include "engine/animation/Sampler.h"

namespace OmbraEngine {

enum class AnimationBlendMode { Blend, Additive };

// How one clip plays in an Animation. It equals null once it has been taken out of that.
class AnimationState final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    AnimationState(AnimationClip& clip, std::optional<std::string> name, WrapMode wrapMode);

    std::optional<std::string> name;
    bool enabled = false;
    float weight = 0;
    double time = 0; // in seconds; it runs on beyond the clip's ends
    float speed = 1;
    float givenSpeed = 1; // by who drives the Animation; if it has another one, that is its own
    int layer = 0;
    WrapMode wrapMode;
    AnimationBlendMode blendMode = AnimationBlendMode::Blend;
    const void* stepGroup = nullptr; // states that name the same one keep the same normalised time

    AnimationClip* clip() const { return m_clip ? m_clip.get() : nullptr; }
    float length() const { return m_clip ? m_clip->length() : 0; }

    // In lengths of the clip. A clip without a length has neither: they read 0.
    float normalizedTime() const { return float(normalized(time)); }
    void setNormalizedTime(float lengths);
    float normalizedSpeed() const { return float(normalized(speed)); }
    void setNormalizedSpeed(float lengths) { speed = lengths * length(); }

    // It begins there, and has done so some seconds ago: what lies on that way is still told, unless somebody
    // moves it meanwhile.
    void beginAt(float lengths, float secondsAgo);
    void fadeOut(float seconds);                   // and then it stops; one that stands is left alone
    bool hasRunOut() const { return m_hasRunOut; } // it stopped at its end, and stands there since

    // Restricts the clip to the nodes that were added.
    void AddMixingTransform(Transform* transform, bool withChildren);
    void RemoveMixingTransform(Transform* transform);

private:
    friend class Animation;
    struct Fade {
        float target, secondsLeft;
        bool stops; // when it is over
    };
    struct Start {
        double from = 0, at = 0;
    };
    struct Turn { // for which a queued state waits
        float fadeLength;
        bool afterAllLayers;
    };

    double normalized(double seconds) const { return length() > 0 ? seconds / length() : 0; }
    bool ends() const { return !AnimationClip::repeats(wrapMode) && wrapMode != WrapMode::ClampForever; }
    double secondsLeft() const; // infinite if it never ends
    void start(float weight);
    void fade(Fade fade);
    void stop();
    void rewind();
    AnimationClip::Events advance(float seconds); // gives what it has passed
    void leave();

    Ref<AnimationClip> m_clip;
    std::vector<MixingTransform> m_mixing;
    std::optional<Fade> m_fade;
    std::optional<Turn> m_turn;
    std::optional<float> m_sharedSpeed; // for the next step, while it keeps step
    Weak<AnimationState> m_original;    // of a queued copy
    bool m_isCopy = false;
    std::optional<Start> m_start = Start(); // until it moves
    bool m_isOver = false;                  // it stops after this frame's pose
    bool m_hasRunOut = false;
};

} // namespace OmbraEngine
