/*
 * Implements a byte buffer as a shared array with a capacity and a count of the bytes in use.
 * Growth goes through reserve, which puts a new array in place of the old one, so a holder of the
 * old array can still read it. The editing methods rely on this when their input is a view of the
 * very buffer they change. Ranges are checked by slice before a byte is touched.
 */
#include "net/Octets.h"

#include "util/Utf8.h"

#include <openssl/crypto.h>

namespace KORV {

constinit TypeInfo Octets::Type{describe<Octets, Object>("KORV.Common.Octets")};

namespace {

Bytes slice(Bytes data, std::int64_t pos, std::int64_t size) {
    const std::int64_t all = static_cast<std::int64_t>(data.size());
    // Comparing with all - pos avoids a sum that could overflow. An empty range at the very end is
    // valid: with 4 bytes, pos 4 and size 0 pass, but pos 4 and size 1 throw.
    if (pos < 0 || size < 0 || pos > all || size > all - pos)
        throw ArgumentOutOfRangeException("pos", "the range lies outside of the bytes");
    return data.subspan(pos, size);
}

} // namespace

std::vector<std::uint8_t> toUtf16Bytes(std::string_view text) {
    std::vector<std::uint8_t> bytes;
    for (const char16_t unit : utf8::toUtf16(text))
        for (const std::uint8_t byte : numberToBytes<std::endian::little>(static_cast<std::uint16_t>(unit)))
            bytes.push_back(byte);
    return bytes;
}

std::string fromUtf16Bytes(Bytes bytes) {
    std::u16string units;
    // The test at + 1 < size stops before half a unit and also holds for empty input. Of 3 bytes,
    // the first two make a unit and the last becomes the replacement character.
    for (std::size_t at = 0; at + 1 < bytes.size(); at += 2)
        units += numberFromBytes<std::endian::little, std::uint16_t>(&bytes[at]);
    if (bytes.size() % 2) units += static_cast<char16_t>(utf8::replacement);
    return utf8::fromUtf16(units);
}

Ref<Octets> Octets::wrap(std::vector<std::uint8_t> array) {
    const Ref<Octets> octets = make<Octets>(0);
    const auto kept = std::make_shared<std::vector<std::uint8_t>>(std::move(array));
    // The pointer leads to the data of the vector but shares ownership of the vector itself, so
    // nothing is copied and the vector lives as long as the buffer is held.
    octets->m_buffer = {kept, kept->data()};
    octets->m_capacity = octets->m_count = static_cast<std::int32_t>(kept->size());
    return octets;
}

Octets& Octets::reserve(std::int64_t size) {
    if (m_buffer && size <= m_capacity) return *this;
    if (size > MAX_SIZE) throw ArgumentOutOfRangeException("size", "too much for one buffer");
    // Capacities are powers of two from 16 up, so a size of 200 gives 256 and repeated appends
    // seldom copy. MAX_SIZE is itself a power of two, so the result still fits an int32.
    const std::uint32_t capacity =
        std::bit_ceil(static_cast<std::uint32_t>(std::max<std::int64_t>(16, size)));
    auto buffer = std::make_shared<std::uint8_t[]>(capacity);
    std::copy_n(m_buffer.get(), m_count, buffer.get());
    m_buffer = std::move(buffer);
    m_capacity = static_cast<std::int32_t>(capacity);
    return *this;
}

Octets& Octets::resize(std::int64_t size) {
    if (size < 0) throw ArgumentOutOfRangeException("size");
    reserve(size);
    m_count = static_cast<std::int32_t>(size);
    return *this;
}

void Octets::wipe(std::int32_t from) {
    const std::size_t size = slice(bytes(), from, std::int64_t{m_count} - from).size();
    // OPENSSL_cleanse is used because a plain memset of memory that is not read again may be
    // optimized away. It must run before m_count shrinks, and it covers the bytes in use, not the
    // room behind them.
    OPENSSL_cleanse(m_buffer.get() + from, size);
    m_count = from;
}

void Octets::swap(Octets& rhs) noexcept {
    std::swap(m_buffer, rhs.m_buffer);
    std::swap(m_capacity, rhs.m_capacity);
    std::swap(m_count, rhs.m_count);
}

Octets& Octets::append(Bytes data) {
    const std::int64_t size = m_count + static_cast<std::int64_t>(data.size());
    const auto old = size > m_capacity ? m_buffer : nullptr; // the data may be our own
    reserve(size);
    if (!data.empty()) std::memmove(m_buffer.get() + m_count, data.data(), data.size());
    m_count = static_cast<std::int32_t>(size);
    return *this;
}

Octets& Octets::insert(std::int32_t from, Bytes data) {
    slice(bytes(), from, 0);
    const std::int32_t end = m_count;
    append(data);
    // The new bytes are appended first and then rotated into place. Inserting XY at 1 into abcd
    // gives abcdXY, then aXYbcd. The data may come from this buffer, as nothing has moved when it
    // is copied.
    std::rotate(m_buffer.get() + from, m_buffer.get() + end, m_buffer.get() + m_count);
    return *this;
}
Octets& Octets::insert(std::int32_t from, Bytes data, std::int32_t pos, std::int32_t size) {
    return insert(from, slice(data, pos, size));
}

Octets& Octets::erase(std::int32_t from, std::int32_t to) {
    // The end is exclusive, and a to before from is refused as a negative size. Erasing 1 to 3 of
    // 5 bytes keeps those at 0, 3 and 4.
    slice(bytes(), from, std::int64_t{to} - from);
    std::memmove(m_buffer.get() + from, m_buffer.get() + to, m_count - to);
    m_count -= to - from;
    return *this;
}

Octets& Octets::replace(Bytes data) {
    const auto old = m_buffer; // as above
    reserve(static_cast<std::int64_t>(data.size()));
    if (!data.empty()) std::memmove(m_buffer.get(), data.data(), data.size());
    m_count = static_cast<std::int32_t>(data.size());
    return *this;
}
Octets& Octets::replace(Bytes data, std::int32_t pos, std::int32_t size) {
    return replace(slice(data, pos, size));
}

std::vector<std::uint8_t> Octets::array(std::int32_t offset, std::int32_t len) const {
    const Bytes part = slice(bytes(), offset, len < 0 ? m_count - std::int64_t{offset} : len);
    return {part.begin(), part.end()};
}

// Checked against the capacity, not the count: bytes behind those in use can be reached too, and
// setting one leaves m_count as it is.
std::uint8_t Octets::getByte(std::int32_t pos) const { return slice(buffer(), pos, 1).front(); }
void Octets::setByte(std::int32_t pos, std::uint8_t b) {
    slice(buffer(), pos, 1);
    m_buffer[pos] = b;
}

void Octets::setDefaultCharset(const std::string& name) {
    encodeText("", name); // refuses an unknown one
    DEFAULT_CHARSET = name;
}

void Octets::dump() const {
    for (const std::uint8_t byte : bytes()) std::printf("%d ", byte);
    std::printf("\n");
}

bool Octets::Equals(const Object* other) const {
    return other && other->type().is(Type) && CompareTo(static_cast<const Octets&>(*other)) == 0;
}

std::int32_t Octets::GetHashCode() const {
    std::uint32_t hash = 1;
    for (const std::uint8_t byte : bytes()) hash = 31 * hash + byte;
    return static_cast<std::int32_t>(hash);
}

std::int32_t Octets::CompareTo(const Octets& rhs) const {
    // Both counts are 0 or more, so the difference can't overflow. Only the sign of the result has
    // a meaning.
    if (m_count != rhs.m_count) return m_count - rhs.m_count;
    return std::memcmp(m_buffer.get(), rhs.m_buffer.get(), m_count);
}

} // namespace KORV
