#include "native/File.h"

#include "util/Exceptions.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

namespace OrvelMobile {
namespace {

[[noreturn]] void fail(std::string_view action, const std::string& path) {
    throw IOException(fmt::format("cannot {} \"{}\": {}", action, path, std::strerror(errno)));
}

} // namespace

File::File(std::string path)
    : m_path(std::move(path)), m_descriptor(open(m_path.c_str(), O_RDONLY | O_CLOEXEC)) {
    if (m_descriptor < 0) fail("open", m_path);
}

File::~File() { close(m_descriptor); }

std::int64_t File::size() const {
    struct stat status;
    if (fstat(m_descriptor, &status) != 0) fail("read", m_path);
    return status.st_size;
}

std::size_t File::read(char* to, std::size_t count, std::int64_t offset) const {
    std::size_t done = 0;
    while (done < count) {
        const ssize_t got = pread(m_descriptor, to + done, count - done, offset + done);
        if (got == 0) break;
        if (got > 0)
            done += got;
        else if (errno != EINTR)
            fail("read", m_path);
    }
    return done;
}

std::string File::read(std::int64_t offset, std::int64_t length) const {
    if (offset < 0 || length < 0 || length > size() - offset)
        throw IOException(fmt::format("\"{}\" ends too early", m_path));
    std::string data(length, '\0');
    if (read(data.data(), data.size(), offset) != data.size())
        throw IOException(fmt::format("\"{}\" ends too early", m_path));
    return data;
}

} // namespace OrvelMobile
