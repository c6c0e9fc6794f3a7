#pragma once

#include "util/object/TypeInfo.h"

#include <vector>

// Values by their keys, each of one type, that scripts make and fill.
class Dictionary final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return m_type; } // derives from Type

    Dictionary(TypeInfo& keyType, TypeInfo& valueType);

    std::int32_t Count() const { return static_cast<std::int32_t>(m_entries.size()); }
    const Ref<Object>& Item(Ref<Object> key) const; // throws when there is none
    void setItem(Ref<Object> key, Ref<Object> value);
    void Add(Ref<Object> key, Ref<Object> value); // throws when there is one already
    bool ContainsKey(Ref<Object> key) const;
    bool Remove(Ref<Object> key);
    void Clear() { m_entries.clear(); }

    using Entry = std::pair<Ref<Object>, Ref<Object>>;
    const std::vector<Entry>& entries() const { return m_entries; }

private:
    std::size_t find(Ref<Object>& key) const; // turned into one of the key type

    TypeInfo& m_type;
    TypeInfo &m_keyType, &m_valueType;
    std::vector<Entry> m_entries; // few, so they are searched one by one
};
