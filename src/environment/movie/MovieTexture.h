#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture2D.h"
#include "util/video/TheoraDecoder.h"

// Plays a Theora movie, without its sound, into three textures of a material: "_Luma", "_ChromaBlue" and
// "_ChromaRed". Its time is the unscaled one.
class MovieTexture final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // These count when the movie is next opened.
    std::optional<std::string> moviePath;
    bool AbsolutePath = false; // among the game's files; else among the shipped ones
    bool scanDuration = true;  // else the duration reads 0

    bool playOnStart = false;
    int loopCount = 1;   // how often it plays in all; below 0, for ever
    float playSpeed = 1; // below 0 it stands
    bool seekToKeyFrame = false;
    bool paused = false;

    void Play(); // opens the movie, and shows its first picture. What can't be played is a warning
    void Stop(); // closes it
    bool isPlaying() const { return m_playback.movie && !m_playback.isFinished && !paused; }

    float playPosition() const { return static_cast<float>(m_playback.position); }
    void setPlayPosition(float second); // to the start of a frame; nothing without an open movie

    // Of the open movie, or 0.
    int width() const { return m_playback.movie ? m_playback.movie->width() : 0; }
    int height() const { return m_playback.movie ? m_playback.movie->height() : 0; }
    float aspectRatio() const { return m_playback.movie ? float(m_playback.movie->aspectRatio()) : 0; }
    float frameRate() const { return m_playback.movie ? float(m_playback.movie->frameRate()) : 0; }
    float duration() const { return m_playback.movie ? m_playback.duration : 0; }

    OmbraEngine::Material* movieMaterial() const { return m_material ? m_material.get() : nullptr; }
    void SetMovieMaterial(OmbraEngine::Material* material);
    void SetPictureTextures(OmbraEngine::Material& material) const;
    void RemovePictureTextures(OmbraEngine::Material& material) const;

    void Start() override;
    void Update() override;

protected:
    void sayFarewell() override;

private:
    template <class Step> void orGiveUp(Step step);
    void advance(double seconds);
    std::int64_t countFrames(); // at least one
    void copyPicture();

    struct Playback {
        std::unique_ptr<TheoraDecoder> movie;
        float duration = 0;
        double position = 0;
        double roundsPlayed = 0;
        std::int64_t copiedFrame = -1;
        bool isFinished = false;
    };
    NotCopied<Playback> m_playback;
    NotCopied<std::array<Ref<OmbraEngine::Texture2D>, 3>> m_planes;
    Ref<OmbraEngine::Material> m_material;
};
