/*
 * Moves attached sounds along with their scene nodes. AttachInstanceToSceneNode enters a sound in
 * a map under its serial number, SetInstancePos takes it out again, and Update walks the map,
 * copying node placements and dropping entries that have ended. The static functions share one
 * component, reached through Instance.
 */
#include "audio/FMODSoundInstanceManager.h"

#include "audio/RuntimeManager.h"
#include "engine/Engine.h"
#include "host/StopGameCleaner.h"
#include "host/scene/SoleComponent.h"

namespace FMODHelper {

using OmbraEngine::SceneNode;

constinit TypeInfo FMODSoundInstanceManager::Type{
    describe<FMODSoundInstanceManager, ScriptBehaviour>("FMODHelper.FMODSoundInstanceManager")};

namespace {

const bool instancesAreCleared = StopGameCleaner::Register(&FMODSoundInstanceManager::ClearStaticState);

} // namespace

FMODSoundInstanceManager& FMODSoundInstanceManager::Instance() {
    return SoleComponent<FMODSoundInstanceManager>::get();
}

void FMODSoundInstanceManager::ClearStaticState() {
    SoleComponent<FMODSoundInstanceManager>::destroy();
    // A static value, so destroying the component doesn't reset it.
    UpdateInterval = 0;
}

void FMODSoundInstanceManager::SetInstancePos(FMODSoundInstance& sound, OmbraEngine::Vector3 position) {
    // Detached first, or a later Update would pull the sound back to its node.
    Instance().m_soundInstanceMap.erase(sound.GetSerialNumber());
    sound.GetEventInstance().setAttributes({.position = position});
}

void FMODSoundInstanceManager::AttachInstanceToSceneNode(FMODSoundInstance& sound, SceneNode* sceneNode) {
    if (isNull(sceneNode)) throw ArgumentNullException("sceneNode");
    Studio::EventInstance& instance = sound.GetEventInstance();
    // Placed at once, because the sound's turn in Update may be frames away, or never come with an
    // interval of 0.
    instance.setAttributes(FMODOmbra::attributesOf(*sceneNode->transform()));
    Instance().m_soundInstanceMap[sound.GetSerialNumber()] = {&instance, sceneNode};
}

void FMODSoundInstanceManager::Update() {
    const std::int64_t frame = OmbraEngine::Engine::current().time.frameCount, interval = UpdateInterval;
    std::erase_if(m_soundInstanceMap, [&](const auto& entry) {
        const auto& [serialNumber, sound] = entry;
        if (!sound.instance->isValid()) return true;
        // The test for 0 also guards the remainder. With interval 3 in frame 10, serial 4 gives -6
        // % 3 = 0 and is moved, while serial 5 gives -2 and waits.
        if (interval == 0 || (serialNumber - frame) % interval != 0) return false;
        if (sound.instance->isStopped() || !sound.node) return true;
        sound.instance->setAttributes(FMODOmbra::attributesOf(*sound.node->transform()));
        return false;
    });
}

} // namespace FMODHelper
