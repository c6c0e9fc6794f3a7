#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/lua/LuaRegistryRef.h"

namespace OmbraEngine {
class VideoPlayer;
}

namespace OmbraEngine::UI {

class RawImage;

// Plays one of the shipped videos into the raw image of its node, which gets one if it has none.
class UIVideoPlayer final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> videoName = "";
    bool isLoop = false;

    // Each callback is called once at most. One that is started already, or is switched off, keeps neither.
    using Callback = LuaInterface::LuaRegistryRef;
    void Play(Callback onPrepared, Callback onFinished);
    bool mayStart() const;
    void Stop();

    void Awake() override;
    void OnDisable() override { Stop(); }

private:
    void prepared();
    void endReached();
    void failed(std::string_view message);

    Weak<RawImage> m_rawImage;
    Weak<VideoPlayer> m_videoPlayer;

    struct Run {
        bool isStarted = false;
        unsigned starts = 0;
        Callback onPrepared, onFinished;
    };
    NotCopied<Run> m_run;
};

} // namespace OmbraEngine::UI
