/*
 * Serves a file as a std::istream through a stream buffer that reads either a range of an open
 * file or a string in memory. Open picks the source, and the slicing constructor makes a second
 * buffer over part of the same one. Each buffer has its own position and passes absolute offsets
 * to its reads, so streams over one source don't move each other.
 */
#include "files/AFileStream.h"

#include "files/AFileWrapper.h"
#include "util/Exceptions.h"

#include <algorithm>
#include <array>
#include <streambuf>

using namespace OrvelMobile;

class AFileStream::Buffer final : public std::streambuf {
public:
    // For a stream from memory only the offset and length count, and they refer to `memory`.
    FileRange bytes;                           // on the disk
    std::shared_ptr<const std::string> memory; // or a part of this
    bool loose = false;

    Buffer() = default;
    // Offsets add up: a slice from 100 of a slice that starts at 1000 starts at 1100. The position
    // isn't taken over; the new buffer begins at its own 0.
    Buffer(const Buffer& whole, std::int64_t start, std::int64_t length)
        : bytes{whole.bytes.file, whole.bytes.offset + start, length},
          memory(whole.memory),
          loose(whole.loose) {}

protected:
    int_type underflow() override {
        const std::size_t count = read(m_buffer.data(), m_buffer.size());
        setg(m_buffer.data(), m_buffer.data(), m_buffer.data() + count);
        return count ? traits_type::to_int_type(m_buffer.front()) : traits_type::eof();
    }

    // Large reads go straight to their destination.
    std::streamsize xsgetn(char* to, std::streamsize count) override {
        const std::streamsize buffered = std::min(count, egptr() - gptr());
        std::copy_n(gptr(), buffered, to);
        gbump(static_cast<int>(buffered));
        const std::streamsize left = count - buffered;
        // A remainder below 4096 goes through the base class and so refills the buffer. Of 10000
        // bytes wanted with 1000 buffered, the other 9000 are read directly; the buffer is used up
        // by then, so `m_next` is again the true position.
        if (left < static_cast<std::streamsize>(m_buffer.size()))
            return buffered + (left > 0 ? std::streambuf::xsgetn(to + buffered, left) : 0);
        return buffered + static_cast<std::streamsize>(read(to + buffered, left));
    }

    // A position behind the end is allowed; there is nothing to read.
    pos_type seekoff(off_type offset, std::ios::seekdir from, std::ios::openmode) override {
        // `m_next` runs ahead by the unread bytes: with 4096 buffered and 100 consumed, the
        // position is 4096 - 3996 = 100.
        const off_type current = m_next - (egptr() - gptr());
        const off_type target = offset + (from == std::ios::beg   ? 0
                                          : from == std::ios::cur ? current
                                                                  : bytes.length);
        if (target < 0) return off_type(-1);
        // tellg also comes here, with a target equal to the current position; the buffered bytes
        // must survive that.
        if (target != current) {
            setg(nullptr, nullptr, nullptr);
            m_next = target;
        }
        return target;
    }
    pos_type seekpos(pos_type position, std::ios::openmode which) override {
        return seekoff(position, std::ios::beg, which);
    }

private:
    std::size_t read(char* to, std::size_t most) {
        const std::int64_t count =
            std::clamp<std::int64_t>(bytes.length - m_next, 0, static_cast<std::int64_t>(most));
        std::size_t got = count;
        if (memory)
            memory->copy(to, count, bytes.offset + m_next);
        else if (count > 0)
            got = bytes.file->read(to, count, bytes.offset + m_next);
        // Advances by what was really read, since the file may give less than was asked for.
        m_next += static_cast<std::int64_t>(got);
        return got;
    }

    std::array<char, 4096> m_buffer;
    std::int64_t m_next = 0; // the position that follows the buffered bytes
};

// The base gets the raw pointer and doesn't own it; `m_buffer` keeps the object alive.
AFileStream::AFileStream(std::unique_ptr<Buffer> buffer)
    : std::istream(buffer.get()), m_buffer(std::move(buffer)) {
    // An istream catches what its buffer throws and sets badbit; with this mask it throws it on to
    // the reader.
    exceptions(std::ios::badbit); // a failing disk is not the end of the file
}

AFileStream::AFileStream(const AFileStream& whole, std::int64_t startIndex, std::int64_t length)
    : AFileStream([&] {
          if (startIndex < 0) throw ArgumentOutOfRangeException("startIndex");
          // Subtracting instead of adding start and length keeps huge values from overflowing. An
          // empty slice at the very end is allowed.
          if (length < 0 || startIndex > whole.Length() || length > whole.Length() - startIndex)
              throw ArgumentOutOfRangeException("length");
          return std::make_unique<Buffer>(*whole.m_buffer, startIndex, length);
      }()) {}

AFileStream::~AFileStream() = default;

std::unique_ptr<AFileStream> AFileStream::Open(const std::string& path) {
    const auto found = PackFs::shared().find(path);
    if (!found) throw IOException("failed to call exp_af_GetFileInfoInRealPckFile: " + path);
    auto buffer = std::make_unique<Buffer>();
    if (found->packed && found->packed->compressed()) {
        buffer->memory = std::make_shared<const std::string>(found->read());
        buffer->bytes.length = static_cast<std::int64_t>(buffer->memory->size());
    } else {
        buffer->bytes = found->open();
        buffer->loose = !found->packed;
    }
    return std::unique_ptr<AFileStream>(new AFileStream(std::move(buffer)));
}

std::unique_ptr<AFileStream> AFileStream::OpenAsUncompressed(const std::string& path) {
    // The result doesn't matter: without a cache layer, Open still reads a compressed file from
    // memory.
    AFileWrapper::UncompressFileToCacheLayer(path);
    return Open(path);
}

std::int64_t AFileStream::Length() const { return m_buffer->bytes.length; }
bool AFileStream::isCompressed() const { return m_buffer->memory != nullptr; }
bool AFileStream::isSepFile() const { return m_buffer->loose; }
std::string AFileStream::FileName() const { return isCompressed() ? "" : m_buffer->bytes.file->path(); }
std::int64_t AFileStream::FileOffset() const { return isCompressed() ? 0 : m_buffer->bytes.offset; }
