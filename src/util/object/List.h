/*
 * Declares a growable list whose element type is chosen at run time. The elements are held as
 * plain Objects, and only Add() and setItem() bring one in.
 */
#pragma once

#include "util/object/TypeInfo.h"

#include <vector>

// A list of elements of one type that scripts make and fill.
class List final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return m_type; } // derives from Type

    explicit List(TypeInfo& elementType);

    std::int32_t Count() const { return static_cast<std::int32_t>(m_elements.size()); }
    const Ref<Object>& Item(std::int32_t index) const;
    void setItem(std::int32_t index, Ref<Object> value);
    void Add(Ref<Object> value);
    void RemoveAt(std::int32_t index);
    void Clear() { m_elements.clear(); }
    // The list's own vector, not a copy: a later Add() may move the elements and leave iterators
    // dangling.
    const std::vector<Ref<Object>>& elements() const { return m_elements; }

private:
    std::size_t at(std::int32_t index) const;

    TypeInfo& m_type;
    TypeInfo& m_elementType;
    std::vector<Ref<Object>> m_elements;
};
