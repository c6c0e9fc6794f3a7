#include "util/object/Box.h"

#include <fmt/format.h>

std::string toText(bool value) { return value ? "True" : "False"; }
std::string toText(double value) { return fmt::format("{}", value); }
std::string toText(float value) { return fmt::format("{}", value); }
