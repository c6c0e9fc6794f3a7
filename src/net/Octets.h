#pragma once

#include "net/Charset.h"
#include "util/object/TypeInfo.h"

#include <memory>
#include <string>
#include <vector>

namespace KORV {

// Text in UTF-16, the little end of each unit first.
std::vector<std::uint8_t> toUtf16Bytes(std::string_view text);
std::string fromUtf16Bytes(Bytes bytes);

// A growable buffer of bytes, which scripts hold too. It has room behind the bytes in use, never gives it
// back, and shows again what was there when it is resized.
class Octets : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr std::int32_t DEFAULT_SIZE = 128;
    static constexpr std::int32_t MAX_SIZE = 1 << 30;
    static inline std::string DEFAULT_CHARSET = "UTF-8";
    static void setDefaultCharset(const std::string& name); // before any connection: it has no lock

    Octets() : Octets(DEFAULT_SIZE) {}
    explicit Octets(std::int32_t size) { reserve(size); }
    explicit Octets(Bytes data) { replace(data); }
    Octets(Bytes data, std::int32_t pos, std::int32_t size) { replace(data, pos, size); }
    explicit Octets(std::string_view text, const std::string& charset = DEFAULT_CHARSET)
        : Octets(encodeText(text, charset)) {}
    Octets(const Octets& rhs) : Object(rhs) { replace(rhs.bytes()); }
    Octets& operator=(const Octets& rhs) { return replace(rhs.bytes()); }
    static Ref<Octets> wrap(std::vector<std::uint8_t> array); // keeps the array itself
    static Ref<Octets> wrap(std::string_view text, const std::string& charset) {
        return wrap(encodeText(text, charset));
    }

    std::int32_t size() const { return m_count; }
    std::int32_t capacity() const { return m_capacity; }
    Octets& reserve(std::int64_t size);
    Octets& resize(std::int64_t size);
    Octets& clear() { return resize(0); }
    void wipe(
        std::int32_t from = 0); // cuts off the bytes in use from there on, and leaves nothing of them to read
    void swap(Octets& rhs) noexcept;

    // Positions and sizes outside of the bytes are an ArgumentOutOfRangeException.
    Octets& push_back(std::uint8_t b) { return append({&b, 1}); }
    Octets& append(Bytes data);
    Octets& insert(std::int32_t from, Bytes data);
    Octets& insert(std::int32_t from, Bytes data, std::int32_t pos, std::int32_t size);
    Octets& erase(std::int32_t from, std::int32_t to);
    Octets& replace(Bytes data);
    Octets& replace(Bytes data, std::int32_t pos, std::int32_t size);

    std::span<std::uint8_t> buffer() const { return {m_buffer.get(), static_cast<std::size_t>(m_capacity)}; }
    std::shared_ptr<const std::uint8_t[]> sharedBuffer() const { return m_buffer; }
    Bytes bytes() const { return {m_buffer.get(), static_cast<std::size_t>(m_count)}; }
    operator Bytes() const { return bytes(); }
    std::vector<std::uint8_t> getBytes() const { return array(0, -1); }
    std::vector<std::uint8_t> array(std::int32_t offset, std::int32_t len) const; // len -1: all that follow
    std::uint8_t getByte(std::int32_t pos) const;
    void setByte(std::int32_t pos, std::uint8_t b);

    std::string getString(const std::string& charset = DEFAULT_CHARSET) const {
        return decodeText(bytes(), charset);
    }
    std::string getString(std::int32_t pos, std::int32_t len,
                          const std::string& charset = DEFAULT_CHARSET) const {
        return decodeText(array(pos, len), charset);
    }
    std::string getStringUnicode() const { return fromUtf16Bytes(bytes()); }
    void setString(std::string_view text) { replace(encodeText(text, DEFAULT_CHARSET)); }
    void setStringUnicode(std::string_view text) { replace(toUtf16Bytes(text)); }
    void dump() const; // the bytes as numbers, on the standard output

    std::string ToString() const override { return getString(); }
    bool Equals(const Object* other) const override;
    std::int32_t GetHashCode() const override;
    std::int32_t CompareTo(const Octets& rhs) const; // a shorter one comes first, whatever it holds

private:
    std::shared_ptr<std::uint8_t[]> m_buffer;
    std::int32_t m_capacity = 0;
    std::int32_t m_count = 0;
};

} // namespace KORV
