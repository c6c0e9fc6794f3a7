#pragma once

#include "engine/EngineObject.h"
#include "host/lua/LuaRegistryRef.h"

#include <deque>
#include <list>
#include <unordered_map>

// Instances that scripts have handed back, kept a while for the next one who wants one of that resource.
class ResCacheMan final : public Object {
public:
    struct Entry {
        std::string path; // of the resource that it was made from
        Ref<OmbraEngine::EngineObject> res;
        std::int32_t resId = 0;                       // keeps that loaded, and is released with the entry
        std::int32_t extraData = 0;                   // the script's own
        LuaInterface::LuaRegistryRef destroyCallback; // it may use the pool
        double stamp = 0;                             // game time
    };

    static ResCacheMan& Instance();
    static void ClearStaticState(); // destroys all entries, and the pool

    void Init(); // makes the node below which pooled nodes wait, and lets entries expire from now on

    // A full pool first destroys the oldest entry of that path, or without one the oldest of all.
    void AddResCache(Entry entry);
    std::optional<Entry>
    FindResCache(const std::string& path); // takes out the oldest, which is the caller's now
    void RemoveAll();
    void UpdateResCache(); // destroys what is too old
    int CacheCount() const { return static_cast<int>(m_entries.size()); }

    std::int32_t max_cache_count = 30;
    float max_cache_time = 10;

private:
    static void DestroyEntry(const Entry& entry);
    void RemoveFirst();

    Weak<OmbraEngine::Transform> m_root;
    std::list<Entry> m_entries; // both: the oldest first
    std::unordered_map<std::string, std::deque<std::list<Entry>::iterator>> m_byPath;
};
