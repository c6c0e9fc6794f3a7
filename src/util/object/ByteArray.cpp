/*
 * Holds the type object that each ByteArray reports, initialized at compile time.
 */
#include "util/object/ByteArray.h"

constinit TypeInfo ByteArray::Type{describe<ByteArray, Object>("ByteArray")};
