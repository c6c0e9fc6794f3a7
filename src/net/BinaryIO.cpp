/*
 * Reads binary data that is held whole in memory, and writes it to memory or to a file. The reader
 * moves m_pos through its data: ReadString relies on ReadAll, and that on ReadBytes, which keeps
 * the bounds. The writer gathers bytes in m_bytes, and m_fileSize is the place in the file where
 * the next of them belong. A file is complete only after Close, which writes the rest.
 */
#include "net/BinaryIO.h"

#include "engine/Log.h"
#include "files/AFileStream.h"
#include "native/File.h"
#include "util/BinaryReaderEx.h"
#include "util/Utf8.h"

#include <filesystem>

constinit TypeInfo BinaryReader::Type{describe<BinaryReader, Object>("System.IO.BinaryReader")};
constinit TypeInfo BinaryWriter::Type{describe<BinaryWriter, Object>("System.IO.BinaryWriter")};

Ref<BinaryReader> BinaryReader::ofGameFile(const std::string& path) {
    const auto file = AFileStream::Open(path);
    const std::int64_t length = file->Length();
    if (length > INT32_MAX) throw IOException(path + " is too large to be read whole");
    const std::shared_ptr<std::uint8_t[]> data(new std::uint8_t[length]);
    if (!file->read(reinterpret_cast<char*>(data.get()), length)) throw IOException(path + " can't be read");
    return make<BinaryReader>(data, KORV::Bytes(data.get(), length));
}

void BinaryReader::Close() {
    m_data = nullptr;
    m_pos = m_length = 0;
}

KORV::Bytes BinaryReader::ReadBytes(std::int32_t count) {
    if (!m_data) throw InvalidOperationException("the reader is closed");
    if (count < 0) throw ArgumentOutOfRangeException("count", "count is less than 0");
    const std::int32_t start = m_pos;
    // Compared with what is left, so that the sum can't overflow: at 8 of 10 bytes a count of 5
    // gives 2.
    m_pos += std::min(count, m_length - m_pos);
    return {m_data.get() + start, static_cast<std::size_t>(m_pos - start)};
}

KORV::Bytes BinaryReader::ReadAll(std::uint32_t count) {
    // A count of 3000000000 would turn negative in the cast. Capped, it can't equal the size that
    // was read, and so ends as the end of the stream.
    const KORV::Bytes data = ReadBytes(static_cast<std::int32_t>(std::min<std::uint32_t>(count, INT32_MAX)));
    return data.size() == count ? data : throw EndOfStreamException("Failed to read past end of stream.");
}

std::string BinaryReader::ReadString() {
    const std::int32_t length = read7BitEncodedInt([this] { return Read<std::uint8_t>(); });
    if (length < 0) throw IOException("Invalid binary file (string len < 0)");

    const std::string_view data = KORV::textOf(ReadAll(length));
    std::string text;
    for (std::size_t at = 0; at < data.size();) {
        const std::size_t start = at;
        const char32_t c = utf8::next(data, at);
        const std::string_view character = data.substr(start, at - start);
        // A real U+FFFD in the text decodes to the same value as malformed bytes, and only its own
        // bytes tell them apart.
        if (c != utf8::replacement || character == "\uFFFD")
            text += character; // what is malformed is left out
    }
    return text;
}

BinaryWriter::BinaryWriter() = default;
BinaryWriter::BinaryWriter(const std::string& path)
    : m_file(std::make_unique<OrvelMobile::File>(path, OrvelMobile::File::Mode::Create)), m_isForFile(true) {}

BinaryWriter::~BinaryWriter() {
    OmbraEngine::guarded("while a writer that nobody had ended was closed", [this] { Close(); });
}

void BinaryWriter::WriteString(std::string_view text) {
    // The length is in bytes, not characters. One call for both keeps them together if a large
    // write fails.
    WriteBytes({KORV::bytesOf(to7BitEncodedInt(text.size())), KORV::bytesOf(text)});
}

void BinaryWriter::WriteBytes(std::initializer_list<KORV::Bytes> pieces) {
    if (m_isClosed) throw InvalidOperationException("the writer is closed");
    std::size_t size = 0;
    for (const KORV::Bytes piece : pieces) size += piece.size();
    // Were mostWaiting 100 and 70 bytes waiting, 40 more would send off the 70 and wait, and 150
    // would go straight to the file behind the 70.
    if (m_file && m_bytes.size() + size > mostWaiting) flush();

    if (m_file && size > mostWaiting) {
        std::int64_t end = m_fileSize;
        try {
            for (const KORV::Bytes piece : pieces) {
                m_file->write(KORV::textOf(piece), end);
                end += std::ssize(piece);
            }
        } catch (const IOException&) { // what did fit must not stay behind the file's end
            std::error_code ignored;
            std::filesystem::resize_file(m_file->path(), m_fileSize, ignored);
            throw;
        }
        m_fileSize = end;
        return;
    }
    const std::int32_t start = m_bytes.size();
    std::uint8_t* to = m_bytes.resize(start + size).buffer().data() + start;
    for (const KORV::Bytes piece : pieces) to = std::ranges::copy(piece, to).out;
}

void BinaryWriter::Close() {
    m_isClosed = true;
    // Moved out before the write, so that a later Close, such as the destructor's, doesn't write
    // again even if this one throws.
    if (const auto file = std::move(m_file)) file->write(KORV::textOf(m_bytes), m_fileSize);
}

KORV::Octets& BinaryWriter::memory() {
    return m_isForFile ? throw InvalidOperationException("this writer writes a file, not into memory")
                       : m_bytes;
}

void BinaryWriter::flush() {
    m_file->write(KORV::textOf(m_bytes), m_fileSize);
    // Reached only if the write succeeded; otherwise the bytes keep waiting for the same place.
    m_fileSize += m_bytes.size();
    m_bytes.clear();
}
