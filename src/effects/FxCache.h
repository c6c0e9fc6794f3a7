#pragma once

#include "assets/HeldResource.h"
#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

class FxCacheMan;
class FxOne;

enum class FXEVENT_ENUM { PLAY, STOP };

// The template of one effect, and below its inactive node the instances that earlier plays have left. Plays
// that come while the template loads wait here.
class FxCache final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void InitWithPrefab(const std::string& path); // starts the load
    void SetDestroy();                            // lets go of everything, and is then free for another path

    bool Touch(FxOne& player); // links it; false when the load has failed
    void FxEventHandler(FxOne& player, FXEVENT_ENUM event);
    void OnPlay(FxOne& player); // gives it an instance, or ends its life when there will be none
    void OnStop(FxOne& player); // takes the instance back

    // Holds the play to the template's duration, and sets its end. False when that has passed.
    bool FixFxOneDuration(FxOne& player);
    static float CombineDuration(float a, float b); // the shorter; a negative one is no limit

    FxCacheMan* pool() const;
    int usedCount() const { return m_load.usedCount; }
    double lastReleaseTime = 0;

    static void ResetTransform(OmbraEngine::Transform& transform);

protected:
    void sayFarewell() override;

private:
    friend class FxCacheMan;
    friend class FxOne;

    void countUser(FxOne& player);
    void OnFxLifeEndHandler(FxOne& player);
    void onLoaded(OmbraEngine::EngineObject* asset);
    OmbraEngine::SceneNode* instanceFor(const FxOne& player);
    bool renew(OmbraEngine::SceneNode& instance);
    FxOne* nextWaiting();
    void dropLoad();

    Weak<FxCacheMan> m_pool;
    std::string m_name;
    float mDuration = -1;

    struct Load {
        std::uint32_t number = 0; // counts up, so that a late answer to an earlier one is known
        bool isPending = false;
        HeldResource resource;
        Ref<OmbraEngine::SceneNode> asset;
        Ref<OmbraEngine::SceneNode> wokenAsset; // made when the first instance comes back
        int usedCount = 0;
        std::vector<Weak<FxOne>> waiting;
    };
    NotCopied<Load> m_load;
};
