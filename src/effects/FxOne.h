#pragma once

#include "assets/HeldResource.h"
#include "effects/FxPlayFlags.h"
#include "engine/SceneNode.h"
#include "engine/UIListener.h"
#include "engine/rendering/Renderer.h"
#include "host/lua/LuaOmbraEventHandler.h"
#include "host/lua/LuaRegistryRef.h"
#include "util/Signal.h"

class FxCache;
class FxCacheMan;
class FxLOD;

// Plays one effect: the pool hands it out, an instance of the template hangs below its node, and when its
// life ends it goes back to serve somebody else. So whoever keeps one lets go of it in an end handler.
//
// Each callback may end that life, even inside a Play. `lives` tells whether it is still the same one.
class FxOne final : public OmbraEngine::ScriptBehaviour,
                    public ILuaOmbraEventHandler,
                    public OmbraEngine::UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using SceneNode = OmbraEngine::SceneNode;
    using LuaRegistryRef = LuaInterface::LuaRegistryRef;
    static constexpr int usualPriority = 10;

    std::optional<std::string> mName; // the template's path
    std::int32_t id = 0;              // free for the scripts, until the life ends
    std::int32_t resId = 0;           // of the template's load
    float mDuration = -1;             // in seconds; negative: until it is stopped
    int priority = usualPriority;
    Weak<SceneNode> mFx; // the instance; none while the template loads
    int mOldLayer = 0;   // the instance's own

    // ---- Playing. A normal player that plays already goes on as it was; a stable one starts anew. Below the
    // same parent it keeps its instance then, with all that a window, a hero or a script has done to that.
    void Play(float duration);
    void Play2(float duration, int lodLevel, FxPlayFlags flags); // a negative level follows the pool's
    void PlayWithCallback(float duration, int lodLevel, FxPlayFlags flags, LuaRegistryRef onBeginPlay);
    void PlayDo();      // asks the cache for the instance, and switches everything on
    void OnBeginPlay(); // the instance is there
    void StopPlay();    // it emits no more and its beams fade, but the life goes on
    void TurnEnable(bool enable);

    bool IsPlaying() const { return m_life.isPlaying; }
    double GetStartTime() const { return m_life.startTime; }
    bool Stable() const { return priority < 0; }
    bool isHidden() const { return m_life.isHidden; } // by the pool's RenderHide
    // Sets the layer of all renderers in a branch, and of those that its effects bring later.
    static void setRendererLayer(const SceneNode& branch, int layer, bool includeInactive = true);
    // Whether the node is a part of a hidden effect. Whoever switches a renderer on asks.
    static bool hides(const SceneNode& node);
    float GetCost() const; // at the pool's level, not its own
    float GetParticleSystemsMaxLifeTime() const;

    float FxScale() const { return m_life.fxScale; } // 0 until it is set
    void setFxScale(float scale);                    // if that is another one
    void SetFxScale(float scale);

    // ---- The end. While it is under way, these and the Play operations do nothing.
    void Stop() { LifeEnd(); }
    void LifeEnd() { endLife(nullptr); }
    void DelayLifeEnd(float seconds); // in place of an earlier one
    void CancelDelayLifeEnd();
    bool IsInDelayLifeEnd() const { return false; }
    std::uint32_t lives() const { return m_life.ended; } // how many have ended
    bool isLent() const;                                 // by a pool, and not given back yet
    // Whose effect the node is a part of. Null for a guest, such as a rider.
    static FxOne* of(const SceneNode& node);

    void OnTouch(FxCache* cache);
    void ClearTouch() { OnTouch(nullptr); }

    // ---- Handlers of the host. Each is called at most once, and none outlasts the life.
    using EndHandlers = Signal<FxOne& /*sender*/, bool /*isDestroy*/>;
    using BeginHandlers = Signal<SceneNode& /*the player's*/>;
    using HandlerId = EndHandlers::Id;
    HandlerId AddEndHandler(EndHandlers::Callback handler) {
        return m_life.onLifeEnd.add(std::move(handler));
    }
    void RemoveEndHandler(HandlerId handler) { m_life.onLifeEnd.remove(handler); }
    HandlerId AddBeginPlayEventHander(BeginHandlers::Callback handler);
    void RemoveBeginPlayEventHander(HandlerId handler) { m_life.onBeginPlay.remove(handler); }
    // Before the instance goes back to serve others, also when a stable player starts anew elsewhere.
    HandlerId AddLeaveHandler(Signal<>::Callback handler) { return m_life.onLeave.add(std::move(handler)); }
    void RemoveLeaveHandler(HandlerId handler) { m_life.onLeave.remove(handler); }

    // ---- Callbacks of the scripts, likewise. They get the player's node; those of a destroyed one are
    // dropped.
    void AddBeginPlayCallback(LuaRegistryRef callback); // called at once if it has begun
    void CallLuaAfterBeginPlay(LuaRegistryRef callback) { AddBeginPlayCallback(std::move(callback)); }
    void AddBeforeLifeEndCallback(LuaRegistryRef callback); // dropped while the end is under way
    void ClearAllOnBeginCallbackForLua() { m_life.luaOnBeginPlay.clear(); }
    void ClearAllBeforeLifeEndCallbackForLua() { m_life.luaBeforeLifeEnd.clear(); }

    void OnApplicationQuit() override { m_life.isQuiting = true; }
    void onParentChanged() override;

protected:
    void sayFarewell() override;
    void letGo() override { m_template.own.release(); }

private:
    friend class FxCache;
    friend class FxCacheMan;
    using Callbacks = std::vector<LuaRegistryRef>;

    bool isEnding() const { return m_life.isEnding || hasLeft(); }
    bool endPlay(bool startsAnew);
    bool isPlaced() const;
    bool hasMoved() const;
    bool keepsInstance() const;
    bool retakeInstance();
    void forgetPlay();
    bool dropGuests();
    void endLife(FxCacheMan* takenBy);
    void settle();
    void callAll(Callbacks& callbacks);

    FxLOD* lod() const;
    void takeInstance(SceneNode& instance);
    SceneNode* giveUpInstance();
    void hideRenderers();
    static void endParts(SceneNode& instance);
    void charge();
    void refund();

    // A clone of a character has a copy of the player's node, and that owes nobody anything.
    struct Life {
        std::uint32_t ended = 0;
        Weak<FxCacheMan> pool; // that lists it
        float charged = 0;     // to that pool
        Weak<FxCache> cache;   // that it plays from; scripts may change it
        Weak<FxCache> lender;  // that counts it as a user, and gets the instance back

        bool isPlaying = false, hasRealBegin = false, isEnding = false, isRemoved = false, isQuiting = false;
        double startTime = 0;
        OmbraEngine::RoutineId delayedEnd = 0;
        int lodLevel = -1;
        FxPlayFlags playFlags = FxPlayFlags::None;
        bool lastEnabled = false;
        float fxScale = 0;

        Weak<OmbraEngine::Transform> place; // the parent that the last play was for
        std::optional<int> layerAround;     // that it got together with its surroundings
        int ownLayer = 0;                   // before that
        int playedLayer = 0;                // that the instance got at its last play; 0: none

        bool isHidden = false; // the instance

        EndHandlers onLifeEnd;
        BeginHandlers onBeginPlay;
        Signal<> onLeave;
        Callbacks luaOnBeginPlay, luaBeforeLifeEnd;
    };
    NotCopied<Life> m_life;

    // The cache holds the template for its players, but knows nothing of a copy.
    struct Template {
        std::int32_t id = 0;
        HeldResource own; // of a copy
        Template& operator=(const Template& other);
    };
    Template m_template;
};
