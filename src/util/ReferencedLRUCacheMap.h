#pragma once

#include "util/Exceptions.h"

#include <cstdint>
#include <list>
#include <memory>
#include <unordered_map>
#include <utility>

// A cache whose entries are counted by their users. It never drops an entry in use, so it may hold more than
// `maxCount`; of the unused ones, the longest unused goes first, and `minUnrefCount` always stay. A value
// hears of being dropped through its OnValueReleased().
template <class Key, class Value, class Hash = std::hash<Key>, class Equal = std::equal_to<Key>>
class ReferencedLRUCacheMap {
public:
    // What users hold. A dropped entry is no longer valid, but keeps its key and value.
    class KeyValuePair {
    public:
        const Key key;
        Value value;
        bool IsValid() const { return m_isValid; }

    private:
        friend ReferencedLRUCacheMap;
        KeyValuePair(const Key& k, Value v) : key(k), value(std::move(v)) {}

        bool m_isValid = false;
        std::int32_t m_refCount = 0;
        typename std::list<std::shared_ptr<KeyValuePair>>::iterator m_position;
    };
    using Handle = std::shared_ptr<KeyValuePair>;

    ReferencedLRUCacheMap(std::size_t maxCount, std::size_t minUnrefCount)
        : m_maxCount(maxCount), m_minUnrefCount(minUnrefCount) {}
    ReferencedLRUCacheMap(const ReferencedLRUCacheMap&) = delete;

    // Forgets all entries without telling their values.
    void Clear() {
        for (auto& [key, entry] : m_map) entry->m_isValid = false, entry->m_refCount = 0;
        m_map.clear();
        m_unreferenced.clear();
        m_referenced.clear();
    }

    // Null when there is none. Who keeps the entry must AddRef it.
    Handle TryGetValue(const Key& key) const {
        const auto found = m_map.find(key);
        return found == m_map.end() ? nullptr : found->second;
    }

    // The key must be new. The caller holds the first reference.
    Handle AddNew(const Key& key, Value value) {
        const bool isFull = m_map.size() >= m_maxCount && m_unreferenced.size() > m_minUnrefCount;
        Handle entry(new KeyValuePair(key, std::move(value)));
        enter(entry);
        if (isFull) dropOldest();
        return entry;
    }

    void AddRef(const Handle& entry) {
        if (!entry->m_isValid)
            enter(entry); // dropped meanwhile: it comes back
        else if (entry->m_refCount++ == 0)
            m_referenced.splice(m_referenced.end(), m_unreferenced, entry->m_position);
    }

    void ReleaseRef(const Handle& entry) {
        if (entry->m_refCount == 0 || --entry->m_refCount > 0) return;
        const bool isTooMany = m_map.size() > m_maxCount && m_unreferenced.size() >= m_minUnrefCount;
        m_unreferenced.splice(m_unreferenced.end(), m_referenced, entry->m_position);
        if (isTooMany) dropOldest();
    }

    // The unreferenced entries first, the longest unused at the front. The visitor may only write their
    // values.
    template <class Visitor> void forEach(Visitor visit) {
        for (auto* entries : {&m_unreferenced, &m_referenced})
            for (const Handle& entry : *entries) visit(*entry);
    }

private:
    void enter(const Handle& entry) {
        if (!m_map.try_emplace(entry->key, entry).second)
            throw InvalidOperationException("the cache already has an entry for this key");
        entry->m_isValid = true;
        entry->m_refCount = 1;
        entry->m_position = m_referenced.insert(m_referenced.end(), entry);
    }

    void dropOldest() {
        const Handle entry = std::move(m_unreferenced.front());
        m_unreferenced.pop_front();
        m_map.erase(entry->key);
        entry->m_isValid = false;
        entry->value.OnValueReleased();
    }

    std::unordered_map<Key, Handle, Hash, Equal> m_map;
    std::list<Handle> m_unreferenced, m_referenced;
    std::size_t m_maxCount, m_minUnrefCount;
};
