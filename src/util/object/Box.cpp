/*
 * Writes truth values, characters, floating-point numbers and addresses as text for scripts.
 */
#include "util/object/Box.h"

#include "util/Utf8.h"

#include <fmt/format.h>

constinit TypeInfo IntPtr::Type{describeValue<IntPtr>("System.IntPtr")};

std::string IntPtr::ToString() const { return toText(reinterpret_cast<std::intptr_t>(address)); }

std::string toText(bool value) { return value ? "True" : "False"; }
std::string toText(char16_t value) { return utf8::fromUtf16({&value, 1}); }
std::string toText(double value) { return fmt::format("{}", value); }
// Kept apart from double: widened to one, 0.1f would read 0.10000000149011612.
std::string toText(float value) { return fmt::format("{}", value); }
