/*
 * Looks entries up by comparing keys one after another with Equals(), so no hash is needed. Each
 * method that takes a key goes through find(), which first fits it to the key type in place, so
 * that setItem() stores the converted key.
 */
#include "util/object/Dictionary.h"

#include "util/object/Convert.h"

constinit TypeInfo Dictionary::Type{
    TypeRecord{.fullName = "System.Collections.Generic.Dictionary`2", .base = &Object::Type}};

Dictionary::Dictionary(TypeInfo& keyType, TypeInfo& valueType)
    : m_type(Type.MakeGenericType(std::array{&keyType, &valueType})),
      m_keyType(keyType),
      m_valueType(valueType) {}

std::size_t Dictionary::find(Ref<Object>& key) const {
    // With Int32 keys a script's double 1 becomes an Int32 here. Left as it was it would match no
    // stored key, since boxes of different types are never equal.
    key = fitInto(m_keyType, std::move(key));
    if (!key.get()) throw ArgumentNullException("key");
    std::size_t i = 0;
    while (i < m_entries.size() && !m_entries[i].first->Equals(key.get())) ++i;
    return i;
}

const Ref<Object>& Dictionary::Item(Ref<Object> key) const {
    const std::size_t i = find(key);
    if (i == m_entries.size())
        throw HostException("KeyNotFoundException", "there is no entry for " + key->ToString());
    return m_entries[i].second;
}

void Dictionary::setItem(Ref<Object> key, Ref<Object> value) {
    const std::size_t i = find(key);
    // This may throw, so it comes before the entries are touched.
    value = fitInto(m_valueType, std::move(value));
    if (i == m_entries.size())
        m_entries.emplace_back(std::move(key), std::move(value));
    else
        m_entries[i].second = std::move(value);
}

void Dictionary::Add(Ref<Object> key, Ref<Object> value) {
    // ContainsKey() throws for a null key, so the message can ask the key for its text.
    if (ContainsKey(key)) throw ArgumentException("there is an entry for " + key->ToString() + " already");
    setItem(std::move(key), std::move(value));
}

bool Dictionary::ContainsKey(Ref<Object> key) const { return find(key) < m_entries.size(); }

bool Dictionary::Remove(Ref<Object> key) {
    const std::size_t i = find(key);
    if (i == m_entries.size()) return false;
    m_entries.erase(m_entries.begin() + static_cast<std::ptrdiff_t>(i));
    return true;
}
