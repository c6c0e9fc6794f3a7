/*
 * Writes a list as a compact count followed by its elements, and reads it back. Numbers travel by
 * value; other elements are references, whose Octets are written, so none may be null.
 */
#pragma once

#include "net/OctetsStream.h"

namespace KORV {

// A list that travels as its count and its elements.
template <class Element> struct ValueVector : std::vector<Element> {
    using std::vector<Element>::vector;

    void marshal(OctetsStream& os) const {
        os.compact_uint32(static_cast<std::uint32_t>(this->size()));
        for (const Element& element : *this) {
            if constexpr (Number<Element>)
                os.marshal(element);
            else
                os.marshal(*element);
        }
    }

    void unmarshal(OctetsStream& os) { // adds to what it holds
        constexpr std::size_t leastBytes = Number<Element> ? sizeof(Element) : 1;
        std::uint32_t count = os.uncompact_uint32();
        // A count that the remaining bytes can't hold is refused before anything is added: with 10
        // bytes left, at most 2 elements of 4 bytes fit. Octets take at least 1 byte.
        if (count > os.remain() / leastBytes) throw MarshalException();
        while (count-- > 0) {
            if constexpr (Number<Element>)
                this->push_back(os.unmarshal<Element>());
            else
                this->push_back(os.unmarshal_Octets());
        }
    }
};

using ByteVector = ValueVector<std::uint8_t>;
using ShortVector = ValueVector<std::int16_t>;
using IntVector = ValueVector<std::int32_t>;
using LongVector = ValueVector<std::int64_t>;
using OctetsVector = ValueVector<Ref<Octets>>; // a copy shares its elements

} // namespace KORV
