#pragma once

#include "util/object/TypeInfo.h"

#include <optional>
#include <vector>

// An array as scripts hold one: elements of one type, in one or more dimensions. Indices count from 0, one
// for each dimension.
class Array final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return m_type; } // "System.Int32[]", which derives from Type

    Array(TypeInfo& elementType, std::vector<std::int32_t> lengths); // of zeros or nulls
    template <class T>
    explicit Array(const std::vector<Ref<T>>& elements)
        : m_type(T::Type.MakeArrayType()),
          m_elementType(T::Type),
          m_lengths{static_cast<std::int32_t>(elements.size())},
          m_elements(elements.begin(), elements.end()) {}

    TypeInfo& elementType() const { return m_elementType; }
    const std::vector<Ref<Object>>& elements() const { return m_elements; } // the last index runs first

    // The elements of an array of that very class; none when the object is anything else.
    template <class T> static std::optional<std::vector<Ref<T>>> elementsOf(const Object& object) {
        if (&object.type() != &T::Type.MakeArrayType()) return std::nullopt;
        std::vector<Ref<T>> elements;
        for (const Ref<Object>& element : static_cast<const Array&>(object).m_elements)
            elements.emplace_back(static_cast<T*>(element.get()));
        return elements;
    }

    const Ref<Object>& GetValue(std::span<const std::int32_t> indices) const;
    void SetValue(std::span<const std::int32_t> indices, Ref<Object> value); // of the element type, or null

private:
    std::size_t at(std::span<const std::int32_t> indices) const;

    TypeInfo& m_type;
    TypeInfo& m_elementType;
    std::vector<std::int32_t> m_lengths;
    std::vector<Ref<Object>> m_elements;
};
