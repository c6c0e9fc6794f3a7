#pragma once

#include "util/object/TypeInfo.h"

#include <bit>

// Tells the kind of a game object from the top byte of its 64-bit id. Scripts hold an id as the number with
// the same bits, so only the bits of that number count.
class ID_FILTER final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    ID_FILTER() = delete;

    static constexpr std::uint64_t OBJPREFLAG_PLAYER = 0x0000000000000000;
    static constexpr std::uint64_t OBJPREFLAG_NPC = 0x0100000000000000;
    static constexpr std::uint64_t OBJPREFLAG_MATTER = 0x0200000000000000;
    static constexpr std::uint64_t OBJPREFLAG_SUBOBJ = 0x0300000000000000;
    static constexpr std::uint64_t OBJPREFLAG_DYNBLD = 0x0400000000000000;
    static constexpr std::uint64_t OBJPREFLAG_SCENEMODELPROXY = 0x8000000000000000;
    static constexpr std::uint64_t OBJPREFLAG_ALL = 0xFF00000000000000;

    static constexpr bool ISPLAYERID(double ID) { return kind(ID) == OBJPREFLAG_PLAYER; }
    static constexpr bool ISNPCID(double ID) { return kind(ID) == OBJPREFLAG_NPC; }
    static constexpr bool ISMATTERID(double ID) { return kind(ID) == OBJPREFLAG_MATTER; }
    static constexpr bool ISSUBOBJECTID(double ID) { return kind(ID) == OBJPREFLAG_SUBOBJ; }
    static constexpr bool ISDYNBLDID(double ID) { return kind(ID) == OBJPREFLAG_DYNBLD; }
    static constexpr bool ISMODELPROXYRENDERMODEL(double ID) {
        return kind(ID) == OBJPREFLAG_SCENEMODELPROXY;
    }

private:
    static constexpr std::uint64_t kind(double ID) {
        return std::bit_cast<std::uint64_t>(ID) & OBJPREFLAG_ALL;
    }
};
