#pragma once

#include "util/object/TypeInfo.h"

#include <memory>
#include <unordered_map>

namespace OmbraEngine {

// The classes that bundles can hold. Copies are cheap, and any thread may ask.
class StoredClasses {
public:
    explicit StoredClasses(std::span<TypeInfo* const> classes = {});

    TypeInfo* find(std::string_view name) const; // its full name, or the short one if no other has it

private:
    std::shared_ptr<const std::unordered_map<std::string_view, TypeInfo*>> m_byName;
};

} // namespace OmbraEngine
