/*
 * Keeps the elements of all dimensions in one flat vector. The constructor checks the lengths and
 * fills the array, and GetValue() and SetValue() both find their element through at(), which
 * throws before anything outside is touched.
 */
#include "util/object/Array.h"

constinit TypeInfo Array::Type{TypeRecord{.fullName = "System.Array", .base = &Object::Type}};

// Each element is an object of its own, so that more of them soon come to gigabytes.
constexpr std::size_t mostElements = 1 << 22;

// m_type counts the dimensions before m_lengths takes the vector away; this rests on the order of
// the members in the class.
Array::Array(TypeInfo& elementType, std::vector<std::int32_t> lengths)
    : m_type(elementType.MakeArrayType(static_cast<int>(lengths.size()))),
      m_elementType(elementType),
      m_lengths(std::move(lengths)) {
    std::size_t count = 1;
    for (const std::int32_t length : m_lengths) {
        // Dividing the limit can't overflow as multiplying the count could, and a length of 0 gets
        // past without being divided by.
        if (length < 0 || (length > 0 && count > mostElements / static_cast<std::size_t>(length)))
            throw ArgumentOutOfRangeException("length", "there is no array of that length");
        count *= static_cast<std::size_t>(length);
    }
    m_elements.resize(count);
    if (elementType.isValue)
        for (Ref<Object>& element : m_elements) element = elementType.create();
}

std::size_t Array::at(std::span<const std::int32_t> indices) const {
    if (indices.size() != m_lengths.size())
        throw ArgumentException("an array takes one index for each of its dimensions");
    std::size_t position = 0;
    for (std::size_t i = 0; i < indices.size(); ++i) {
        if (indices[i] < 0 || indices[i] >= m_lengths[i])
            throw HostException("IndexOutOfRangeException", "the index lies outside of the array");
        // In an array of 2 by 3, the indices 1 and 2 give 0 * 2 + 1 = 1, and then 1 * 3 + 2 = 5,
        // the last of six.
        position = position * static_cast<std::size_t>(m_lengths[i]) + static_cast<std::size_t>(indices[i]);
    }
    return position;
}

const Ref<Object>& Array::GetValue(std::span<const std::int32_t> indices) const {
    return m_elements[at(indices)];
}

void Array::SetValue(std::span<const std::int32_t> indices, Ref<Object> value) {
    Ref<Object>& element = m_elements[at(indices)];
    // An enumeration's values are plain numbers.
    const TypeInfo& taken = m_elementType.isValue ? element->type() : m_elementType;
    if (!value.get() && m_elementType.isValue)
        value = m_elementType.create(); // null is zero there
    else if (value.get() && !value->type().is(taken))
        throw InvalidCastException(value->type().ToString() + " doesn't fit into " + m_type.ToString());
    element = std::move(value);
}
