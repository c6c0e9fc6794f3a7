/*
 * Gives the host's failures a common base, which joins a kind and a message into one text. Each
 * derived struct fixes its own kind, so code can catch by type while the text still names the
 * failure. A handler for HostException catches them all.
 */
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

// The failures of the host. what() is the full text that logs and scripts see: the kind, then the message.
class HostException : public std::runtime_error {
public:
    HostException(std::string_view kind, std::string_view message);
    // A view into the exception's own text: copy it if it must outlive the exception.
    std::string_view message() const; // without the kind

private:
    // An offset into what(), which stays right in a copy of the exception where a pointer would
    // not.
    std::size_t m_messageAt;
};

// Something was asked of an object that is not there.
struct NullReferenceException : HostException {
    explicit NullReferenceException(std::string_view what = "the object is null")
        : HostException("NullReferenceException", what) {}
};

// The two argument failures below derive from HostException directly, so a handler for this type
// does not catch them.
struct ArgumentException : HostException {
    explicit ArgumentException(std::string_view message) : HostException("ArgumentException", message) {}
};

struct ArgumentNullException : HostException {
    explicit ArgumentNullException(std::string_view parameter)
        : HostException("ArgumentNullException", parameter) {}
};

struct ArgumentOutOfRangeException : HostException {
    // With "count" and "< 0" the full text is "ArgumentOutOfRangeException: count: < 0"; with
    // neither it is the kind alone.
    explicit ArgumentOutOfRangeException(std::string_view parameter = {}, std::string_view message = {});
};

struct InvalidOperationException : HostException {
    explicit InvalidOperationException(std::string_view message)
        : HostException("InvalidOperationException", message) {}
};

struct InvalidCastException : HostException {
    explicit InvalidCastException(std::string_view message)
        : HostException("InvalidCastException", message) {}
};

struct FormatException : HostException {
    explicit FormatException(std::string_view message) : HostException("FormatException", message) {}
};

struct IOException : HostException {
    explicit IOException(std::string_view message) : HostException("IOException", message) {}
};

// Not an IOException: a handler for that type misses data that ends early.
struct EndOfStreamException : HostException {
    explicit EndOfStreamException(std::string_view message = "the data ends too early")
        : HostException("EndOfStreamException", message) {}
};
