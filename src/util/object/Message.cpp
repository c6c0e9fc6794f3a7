/*
 * Throws when a method is given more or fewer arguments than it takes.
 */
#include "util/object/Message.h"

#include <fmt/format.h>

void Messaging::checkCount(std::size_t taken, std::size_t given) {
    if (taken != given)
        throw ArgumentException(fmt::format("the method takes {} arguments, and was given {}", taken, given));
}
