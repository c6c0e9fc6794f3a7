#pragma once

#include "engine/ScriptBehaviour.h"

#include <map>

class FxCache;
class FxLOD;
class FxOne;

// The pool of effects: it hands out a player for the path of a template, and takes it back when its life has
// ended. Normal effects share a budget, and make room for more important ones. Stable effects, which have a
// negative priority, cost nothing and are never refused.
class FxCacheMan final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using SceneNode = OmbraEngine::SceneNode;

    static FxCacheMan& Instance(); // made in the active scene, and anew when that has gone
    static void
    ClearStaticState(); // destroys the pool with all its players; only then are the settings reset

    // ---- Settings of the whole game
    static int lodLevel();                // without culling, the highest there is
    static void setLodLevel(int level);   // a negative one is ignored
    static bool EnabledCulling;           // switches the budget and the level on
    static int HighLodLevel, MidLodLevel; // only kept for the scripts
    static float CacheTime;               // the seconds that a template stays after its last use

    int maxFxCount = 30;      // the budget is so many average effects
    float averageFxCost = 18; // also what an effect costs whose template doesn't say
    int maxUnusedFxCount = 40;
    bool RenderHide = false; // instances that begin meanwhile show nothing

    // ---- Players. One that was requested doesn't play yet: place it, and call one of its Play operations.
    // Null when the budget is full of effects that matter as much, or the template has failed to load. Who
    // names the place where it will hang gets none that the place itself hangs on.
    FxOne* RequestFx(std::string_view path, int priority);
    FxOne* RequestFxEx(std::string_view path, int priority, bool& isResourceInCache,
                       const SceneNode* place = nullptr);
    void GiveBack(FxOne& player);          // ends its life
    void RemoveFx(FxOne& player);          // destroys it at the end of the frame
    std::vector<FxOne*> GetFxList() const; // without the stable ones, in the order of their requests
    std::vector<FxOne*> GetStableFxList() const;

    void CreateUnusedFxCache(int count); // beforehand, so many caches and a full store of idle players
    void ClearUnusedCache() { ClearCacheExceedingCacheTime(0); }

    // ---- The budget
    float currentFxCost() const { return static_cast<float>(m_stock.cost); }
    void onCostInc(float cost) { m_stock.cost += cost; }
    void onCostDec(float cost) { m_stock.cost -= cost; }
    float CalcCurrentCost(); // charges each instance anew

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

protected:
    void sayFarewell() override;

private:
    friend class FxCache;
    friend class FxOne;
    using Players = std::vector<Weak<FxOne>>;

    double overshoot() const { return m_stock.cost - static_cast<float>(maxFxCount) * averageFxCost; }
    std::optional<int> lowestPriority() const;
    void makeRoom(int victimsPriority);
    std::vector<FxOne*> runningPlayers() const; // also those that don't play yet
    void delist(FxOne& player);
    void store(FxOne& player);
    void onNewInstance(SceneNode& instance);
    FxOne& GetFxOneFromCache(const SceneNode* place);
    FxCache& startCache(const std::string& path);
    FxCache& makeCache();
    void ClearCacheExceedingCacheTime(float cacheTime);

    // Two inactive nodes below the pool's own.
    OmbraEngine::Transform& idlePlayers() { return shelf(m_unusedFxOne, "unused FxOne"); }
    OmbraEngine::Transform& cacheShelf() { return shelf(m_fxAssets, "assets"); }
    OmbraEngine::Transform& shelf(Weak<OmbraEngine::SceneNode>& node, const char* name);
    Weak<OmbraEngine::SceneNode> m_unusedFxOne, m_fxAssets;

    struct Stock {
        std::map<std::string, Weak<FxCache>> caches;
        std::vector<Weak<FxCache>> unusedCaches;
        Players fxs, stableFxs;
        std::vector<Weak<FxLOD>> newInstances;
        double cost = 0; // wide enough to add and take away floats without a rest
    };
    NotCopied<Stock> m_stock;
};
