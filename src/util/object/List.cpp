/*
 * Keeps a list to its element type and its bounds: values pass through fitInto() on their way in
 * and indices through at(), so a wrong one throws before the list changes.
 */
#include "util/object/List.h"

#include "util/object/Convert.h"

constinit TypeInfo List::Type{
    TypeRecord{.fullName = "System.Collections.Generic.List`1", .base = &Object::Type}};

List::List(TypeInfo& elementType)
    : m_type(Type.MakeGenericType(std::array{&elementType})), m_elementType(elementType) {}

std::size_t List::at(std::int32_t index) const {
    // Count() itself is out of range, so setItem() can replace an element but not append one.
    if (index < 0 || index >= Count()) throw ArgumentOutOfRangeException("index");
    return static_cast<std::size_t>(index);
}

const Ref<Object>& List::Item(std::int32_t index) const { return m_elements[at(index)]; }
void List::setItem(std::int32_t index, Ref<Object> value) {
    m_elements[at(index)] = fitInto(m_elementType, std::move(value));
}
void List::Add(Ref<Object> value) { m_elements.push_back(fitInto(m_elementType, std::move(value))); }
void List::RemoveAt(std::int32_t index) {
    m_elements.erase(m_elements.begin() + static_cast<std::ptrdiff_t>(at(index)));
}
