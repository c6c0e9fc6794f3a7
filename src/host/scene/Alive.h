#pragma once

#include "util/Exceptions.h"

namespace OmbraExtensions {

// The receiver of an extension. One that was destroyed counts as a null argument.
template <class T> T& alive(T& receiver, std::string_view parameter = "self") {
    return receiver.destroyed() ? throw ArgumentNullException(parameter) : receiver;
}

} // namespace OmbraExtensions
