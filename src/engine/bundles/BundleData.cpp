/*
 * Writes and reads the packed form of a bundle. pack finds the files that the text names and joins
 * them behind the text and a table of lengths. The constructor reads the text and the table
 * through a Reader, but of the contents it only works out where they lie. readFile fetches one
 * later from the shared stream, under a lock. Positions count from the start of the stream, so
 * other data may stand before the bundle.
 */
#include "engine/bundles/BundleData.h"

#include "util/LittleEndian.h"
#include "util/Utf8.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraEngine {

namespace {

constexpr std::string_view magic = "OMBUNDLE";
// Compared for equality, so a bundle with any other number is refused.
constexpr std::uint32_t version = 1;

// Checks before it narrows, since a cast alone would silently cut off the high bits of a length.
template <class Number> void appendSize(std::string& to, std::uint64_t number) {
    if (number > std::numeric_limits<Number>::max()) throw FormatException("the bundle is too large");
    appendLittleEndian(to, static_cast<Number>(number));
}

void appendText(std::string& to, std::string_view text) {
    appendSize<std::uint32_t>(to, text.size());
    to += text;
}

void readExactly(std::istream& stream, void* to, std::size_t count) {
    if (!stream.read(static_cast<char*>(to), static_cast<std::streamsize>(count)))
        throw IOException("the data of a bundle can't be read");
}

// Believes no length before it has compared it with what is left.
class Reader {
public:
    explicit Reader(std::istream& stream) : m_stream(stream) {
        const std::streamoff start = stream.tellg(), end = stream.seekg(0, std::ios::end).tellg();
        if (!stream.seekg(start) || start < 0 || end < start)
            throw IOException("the data of a bundle can't be read");
        m_at = start, m_end = end;
    }

    std::uint64_t claim(std::uint64_t count) {
        // Subtracts instead of adding, as m_at + count could overflow. At 40 of 100, a claim of 25
        // returns 40 and moves on to 65.
        if (count > m_end - m_at)
            throw FormatException(fmt::format("the bundle is cut short: {} bytes are needed, {} are left",
                                              count, m_end - m_at));
        return std::exchange(m_at, m_at + count);
    }
    std::string bytes(std::uint64_t count) {
        // Claimed before the string is allocated, so a wrong length can't ask for huge memory.
        claim(count);
        std::string bytes(count, '\0');
        readExactly(m_stream, bytes.data(), count);
        return bytes;
    }
    template <class Number> Number number() {
        Number number = 0;
        // The lowest byte comes first: 2C 01 00 00 is 44 + 256 = 300.
        for (int shift = 0; const unsigned char byte : bytes(sizeof(Number)))
            number |= Number{byte} << std::exchange(shift, shift + 8);
        return number;
    }
    std::string text() { return utf8::sanitise(bytes(number<std::uint32_t>())); }

private:
    std::istream& m_stream;
    std::uint64_t m_at, m_end;
};

} // namespace

std::string BundleData::pack(std::string_view text, const StoredClasses& classes, const ReadFile& readFile) {
    const BundleText parsed(text);
    std::map<std::string, std::string> files;
    for (const pugi::xml_node asset : parsed.root().children("asset"))
        for (const BundleText::Content& content : BundleText::contentsOf(asset, classes))
            if (const auto [file, isNew] = files.try_emplace(content.file.value()); isNew)
                file->second = readFile(file->first);

    std::string data(magic);
    appendLittleEndian(data, std::uint32_t{version});
    appendText(data, text);
    appendSize<std::uint32_t>(data, files.size());
    for (const auto& [name, bytes] : files) {
        appendText(data, name);
        appendSize<std::uint64_t>(data, bytes.size());
    }
    // The same map in the same order as the table above, which is all that ties a content to its
    // name.
    for (const auto& [name, bytes] : files) data += bytes;
    return data;
}

BundleData::BundleData(std::shared_ptr<std::istream> stream) {
    Reader reader(*stream);
    if (reader.bytes(magic.size()) != magic) throw FormatException("the data is not that of a bundle");
    if (const auto found = reader.number<std::uint32_t>(); found != version)
        throw FormatException(fmt::format("the bundle has version {}, not {}", found, version));
    m_text.emplace(reader.text());

    std::vector<std::pair<std::string, std::uint64_t>> lengths;
    for (auto count = reader.number<std::uint32_t>(); count > 0; --count) {
        // A statement of its own, because the order in which arguments are evaluated isn't fixed
        // and the name comes before its length.
        std::string name = reader.text();
        lengths.emplace_back(std::move(name), reader.number<std::uint64_t>());
    }
    // The contents begin only behind the whole table. If it ends at 200, files of 10 and 30 bytes
    // lie at 200 and 210. Claiming also proves that each fits into the stream.
    for (auto& [name, length] : lengths) m_files[std::move(name)] = {reader.claim(length), length};
    if (!m_files.empty()) m_stream = std::move(stream); // an open file is worth keeping for nothing else
}

std::vector<std::uint8_t> BundleData::readFile(std::string_view name) const {
    const auto found = m_files.find(name);
    if (found == m_files.end()) throw IOException(fmt::format("the bundle holds no file \"{:.80}\"", name));
    const auto [offset, length] = found->second;

    // Position and error state belong to the one stream, so seeking and reading need the same
    // lock. Without clear(), one failed read would make all later ones fail.
    const std::lock_guard lock(m_streamLock);
    m_stream->clear();
    m_stream->seekg(static_cast<std::streamoff>(offset));
    std::vector<std::uint8_t> bytes;
    bytes.reserve(length);
    // A vector clears what it grows by. In pieces, that stays in the processor's cache and costs little.
    for (std::size_t done = 0; done < length; done = bytes.size()) {
        // A file of 600 KiB grows to 256, 512 and then 600 KiB, and reserve keeps it from moving.
        bytes.resize(std::min<std::uint64_t>(length, done + 256 * 1024));
        readExactly(*m_stream, bytes.data() + done, bytes.size() - done);
    }
    return bytes;
}

} // namespace OmbraEngine
