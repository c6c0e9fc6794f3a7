/*
 * Wraps a POSIX descriptor in a File whose reads and writes name their own offset, so that threads
 * share no file position. System errors go through fail(), which picks the exception type from
 * errno. FileRange reads a part of a shared File and treats missing bytes as an error.
 * FileReplacement writes a neighbouring file and renames it over the old one, and replaceFile is
 * that in one call: write, then finish.
 */
#include "native/File.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace OrvelMobile {
namespace {

[[noreturn]] void fail(std::string_view action, const std::string& path) {
    // Saved first, since the calls that build the message may change errno.
    const int reason = errno;
    const std::string text = fmt::format("cannot {} \"{}\": {}", action, path, std::strerror(reason));
    if (reason == EACCES || reason == EPERM || reason == EROFS || reason == EISDIR) throw AccessDenied(text);
    // Only these four reasons say something about the file itself. Any other, such as too many
    // open files, is Unavailable, so a caller can tell a refusal from missing or damaged data.
    if (reason != ENOENT && reason != EIO && reason != EBADMSG && reason != EUCLEAN) throw Unavailable(text);
    throw IOException(text); // it is missing, or the disk is damaged
}

// The system would end it at a zero byte, and mean another file.
const char* whole(const std::string& path) {
    if (path.find('\0') != path.npos) throw IOException("Illegal characters in path.");
    return path.c_str();
}

bool fits(std::int64_t from, std::int64_t count, std::int64_t size) {
    // Subtracting avoids the overflow that from + count could have. From 10, 5 bytes of a file of
    // 12 don't fit, as 5 is more than 12 - 10.
    return from >= 0 && count >= 0 && from <= size && count <= size - from;
}

bool isAt(int descriptor, const std::string& path) {
    struct stat opened, named;
    // Device and inode together tell a file apart, whatever its name. After a rename over the
    // path, the open descriptor still has the old inode, and the two differ.
    return fstat(descriptor, &opened) == 0 && stat(path.c_str(), &named) == 0 &&
           opened.st_dev == named.st_dev && opened.st_ino == named.st_ino;
}

int openFlags(File::Mode mode) {
    switch (mode) {
    case File::Mode::Read:
        return O_RDONLY;
    case File::Mode::Write:
        return O_RDWR;
    case File::Mode::OpenOrCreate:
        return O_RDWR | O_CREAT;
    default:
        return O_RDWR | O_CREAT | O_TRUNC;
    }
}

} // namespace

File::File(std::string path, Mode mode)
    : m_path(std::move(path)), m_descriptor(open(whole(m_path), openFlags(mode) | O_CLOEXEC, 0666)) {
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
        // pread may give less than was asked, or be interrupted by a signal, so the loop goes on
        // until the count is reached or 0 tells the end of the file.
        const ssize_t got = pread(m_descriptor, to + done, count - done, offset + done);
        if (got == 0) break;
        if (got > 0)
            done += got;
        else if (errno != EINTR)
            fail("read", m_path);
    }
    return done;
}

void File::write(std::string_view data, std::int64_t offset) {
    while (!data.empty()) {
        const ssize_t put = pwrite(m_descriptor, data.data(), data.size(), offset);
        if (put >= 0) {
            // pwrite may take only a part. The rest is written from where it stopped.
            data.remove_prefix(put);
            offset += put;
        } else if (errno != EINTR) {
            fail("write", m_path);
        }
    }
}

void File::sync() {
    if (fdatasync(m_descriptor) != 0) fail("write", m_path);
}

// The lock of a file that was replaced since it was opened would keep nobody out.
void File::lock() {
    // LOCK_NB makes a lock held elsewhere fail at once instead of waiting. The path is compared
    // only after the flock, so a replacement that came before it is noticed.
    if ((flock(m_descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) || !isAt(m_descriptor, m_path))
        throw IOException(fmt::format("\"{}\" is already being written by somebody else", m_path));
}

void File::unlock() { flock(m_descriptor, LOCK_UN); }

FileRange FileRange::wholeOf(const std::string& path) {
    auto file = std::make_shared<const File>(path);
    const std::int64_t size = file->size();
    return {std::move(file), 0, size};
}

std::string FileRange::read(std::int64_t from, std::int64_t count) const {
    // The first check keeps the request within the range, the second keeps the range within the
    // file as it is now. With offset 100 and length 50, 10 bytes from 40 pass the first, and the
    // file must have at least 150. Both come before the string is allocated, so a wrong length
    // can't ask for huge memory.
    if (fits(from, count, length) && fits(offset, from + count, file->size())) {
        std::string data(count, '\0');
        if (file->read(data.data(), data.size(), offset + from) == data.size()) return data;
    }
    throw IOException(fmt::format("\"{}\" ends too early", file->path()));
}

void FileRange::readBlocks(const std::function<void(std::string_view, std::int64_t)>& take) const {
    // One buffer of at most 256 KiB serves all blocks, so `take` must not keep the view. A range
    // of 600 KiB comes as 256, 256 and 88 KiB. An empty range calls nothing.
    std::string block(std::clamp<std::int64_t>(length, 0, 256 << 10), '\0');
    for (std::int64_t at = 0; at < length; at += std::ssize(block)) {
        block.resize(std::min(std::ssize(block), length - at));
        if (file->read(block.data(), block.size(), offset + at) != block.size())
            throw IOException(fmt::format("\"{}\" ends too early", file->path()));
        take(block, at);
    }
}

// Under a name that no file of somebody else's has, as "a.new" may well.
FileReplacement::FileReplacement(std::string path)
    : m_path(std::move(path)), m_file(m_path + ".writing~", File::Mode::Create) {}

FileReplacement::~FileReplacement() {
    // Without a successful finish(), also when it threw, the unfinished file goes and the old one
    // stays as it was.
    if (!m_isFinished) std::remove(m_file.path().c_str());
}

void FileReplacement::finish() {
    // The content has to be on the disk before the rename. Otherwise a crash could leave the name
    // pointing to a file that is not complete.
    m_file.sync();
    if (std::rename(m_file.path().c_str(), m_path.c_str()) != 0) fail("write", m_path);
    m_isFinished = true;
}

void replaceFile(const std::string& path, std::string_view content) {
    FileReplacement replacement(path);
    replacement.file().write(content, 0);
    replacement.finish();
}

// A folder can be opened for reading only, which is File's default mode and enough for a sync.
void syncFolder(const std::string& path) { File(path).sync(); }

void deleteFile(const std::string& path) {
    if (unlink(whole(path)) != 0 && errno != ENOENT) fail("delete", path);
}

} // namespace OrvelMobile
