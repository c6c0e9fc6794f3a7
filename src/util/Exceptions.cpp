/*
 * Builds the single text behind what() and remembers where the message starts in it, so that
 * message() needs no second string.
 */
#include "util/Exceptions.h"

#include <fmt/format.h>

// Kind "IOException" has 11 letters, so its message starts at 13, behind the colon and blank.
// Without a message the offset is the text's length and message() is empty.
HostException::HostException(std::string_view kind, std::string_view message)
    : std::runtime_error(message.empty() ? std::string(kind) : fmt::format("{}: {}", kind, message)),
      m_messageAt(message.empty() ? kind.size() : kind.size() + 2) {}

std::string_view HostException::message() const {
    return std::string_view(runtime_error::what()).substr(m_messageAt);
}

ArgumentOutOfRangeException::ArgumentOutOfRangeException(std::string_view parameter, std::string_view message)
    : HostException("ArgumentOutOfRangeException",
                    message.empty() ? std::string(parameter) : fmt::format("{}: {}", parameter, message)) {}
