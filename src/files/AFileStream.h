#pragma once

#include <cstdint>
#include <istream>
#include <memory>
#include <string>

// A file of the game as a stream. Its bytes are read where they lie on the disk; a compressed file is read
// from a copy in memory. Streams over one package share its open file, and may be used on different threads.
// What cannot be opened or read is an IOException.
class AFileStream final : public std::istream {
public:
    static std::unique_ptr<AFileStream> Open(const std::string& path);
    // The same, but a compressed file first goes into the cache layer, if there is one, and is read there.
    static std::unique_ptr<AFileStream> OpenAsUncompressed(const std::string& path);

    // Some of another stream's bytes, counted from its start.
    AFileStream(const AFileStream& whole, std::int64_t startIndex, std::int64_t length);
    ~AFileStream() override;

    std::int64_t Length() const;
    bool isCompressed() const; // it is the copy in memory
    bool isSepFile() const;    // a loose file
    // Where the bytes are on the disk; nowhere for a compressed file.
    std::string FileName() const;
    std::int64_t FileOffset() const;

private:
    class Buffer;
    explicit AFileStream(std::unique_ptr<Buffer> buffer);
    std::unique_ptr<Buffer> m_buffer;
};
