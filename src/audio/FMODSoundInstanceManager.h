#pragma once

#include "audio/FMODSoundInstance.h"
#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

#include <unordered_map>

namespace FMODHelper {

// Keeps sounds at the nodes that they are attached to. It outlives scenes, since both may, but not its game.
class FMODSoundInstanceManager final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static FMODSoundInstanceManager& Instance(); // made when there is none
    static void ClearStaticState();

    // Each sound follows its node once in so many frames, in turns by serial number; with 0 never.
    static inline std::int32_t UpdateInterval = 0;

    static void SetInstancePos(FMODSoundInstance& sound, OmbraEngine::Vector3 position);
    static void AttachInstanceToSceneNode(FMODSoundInstance& sound, OmbraEngine::SceneNode* sceneNode);

    void Awake() override { DontDestroyOnLoad(this); }
    void Update() override;

protected:
    void letGo() override { m_soundInstanceMap.clear(); }

private:
    struct SoundInfo {
        Ref<Studio::EventInstance> instance;
        Weak<OmbraEngine::SceneNode> node; // not its transform, which a rectangle may replace
    };

    NotCopied<std::unordered_map<std::int32_t, SoundInfo>> m_soundInstanceMap; // by serial number
};

} // namespace FMODHelper
