/*
 * Builds one constant name table that all copies share, and looks classes up in it by full or
 * short name.
 */
#include "engine/bundles/StoredClasses.h"

namespace OmbraEngine {

StoredClasses::StoredClasses(std::span<TypeInfo* const> classes) {
    std::unordered_map<std::string_view, TypeInfo*> byName;
    for (TypeInfo* type : classes) {
        TypeInfo*& named = byName.try_emplace(type->shortName(), type).first->second;
        // Two classes with the same short name leave null here, so neither is found by it.
        if (named != type) named = nullptr;
    }
    // Full names go in last and so win over an equal short name.
    for (TypeInfo* type : classes) byName[type->fullName] = type;
    m_byName = std::make_shared<const decltype(byName)>(std::move(byName));
}

TypeInfo* StoredClasses::find(std::string_view name) const {
    const auto found = m_byName->find(name);
    return found == m_byName->end() ? nullptr : found->second;
}

} // namespace OmbraEngine
