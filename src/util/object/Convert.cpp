/*
 * Converts between simple types by way of one wide number: find() gives the row of each type, the
 * source's row reads the value as a Number, and the target's row makes a new box of it. fitInto()
 * is the stricter entrance for what scripts pass, and lets only doubles go on to convertTo().
 */
#include "util/object/Convert.h"

#include "util/ParseNumber.h"

#include <cmath>
#include <limits>

namespace {

using Number = long double; // holds every 64-bit integer exactly

// The object must be a box of V, or unbox() gives null here. convertTo() sees to it by choosing
// the row by the value's own type.
template <class V> Number numberOf(Object& object) {
    const V& value = *unbox<V>(&object);
    if constexpr (!std::same_as<V, std::string>) {
        return value;
    } else {
        if (value == "True" || value == "False") return value == "True";
        if (const auto number = parseBareNumber<Number>(value)) return *number;
        throw FormatException("\"" + value + "\" is no number");
    }
}

template <class V> Ref<Object> boxOf(Object& original, Number number) {
    if constexpr (std::same_as<V, std::string>) {
        return make<Box<V>>(original.ToString());
    } else if constexpr (std::same_as<V, bool>) {
        return make<Box<V>>(number != 0);
    } else if constexpr (std::floating_point<V>) {
        return make<Box<V>>(static_cast<V>(number));
    } else {
        number = std::nearbyint(number);
        // Rounding came first, so 255.4 fits a byte as 255, while 255.5 goes to the even 256 and
        // throws. The test is negated because NaN fails both comparisons and has to be refused
        // too.
        if (!(number >= std::numeric_limits<V>::min() && number <= std::numeric_limits<V>::max()))
            throw HostException("OverflowException", "the number is too large for its type");
        return make<Box<V>>(static_cast<V>(number));
    }
}

struct SimpleType {
    const TypeInfo& type;
    Number (*read)(Object&);
    Ref<Object> (*make)(Object&, Number);
};

template <class... V> const SimpleType simpleTypes[] = {{ValueType<V>::get(), numberOf<V>, boxOf<V>}...};

const SimpleType* find(const TypeInfo& type) {
    for (const SimpleType& simple :
         simpleTypes<double, float, std::int32_t, bool, std::string, std::uint8_t, std::int8_t, std::uint16_t,
                     std::int16_t, std::uint32_t, std::int64_t, std::uint64_t, char16_t>)
        if (&simple.type == &type) return &simple;
    return nullptr;
}

} // namespace

Ref<Object> convertTo(const TypeInfo& type, Object& value) {
    if (value.type().is(type)) return &value;
    const SimpleType *from = find(value.type()), *to = find(type);
    if (!from || !to)
        throw InvalidCastException(value.type().ToString() + " can't become " + type.ToString());
    const bool toText = &type == &ValueType<std::string>::get();
    // boxOf() takes a text from the object itself and ignores the number, so none is read.
    return to->make(value, toText ? 0 : from->read(value));
}

Ref<Object> fitInto(const TypeInfo& type, Ref<Object> value) {
    // A text has a create function but isn't a value type, so null stays null for it.
    const Ref<Object> zero = type.isValue && type.create ? type.create() : nullptr;
    if (!value.get()) return zero;
    const TypeInfo& taken = zero.get() ? zero->type() : type; // an enumeration's values are plain numbers
    if (value->type().is(taken)) return value;
    if (unbox<double>(value.get())) return convertTo(taken, *value);
    throw InvalidCastException(value->type().ToString() + " doesn't fit into " + type.ToString());
}
