/*
 * Builds the filters that a connection runs its bytes through, and the digests, by name or by
 * number. The cipher and the compression keep their state between calls, so the bytes of a stream
 * must pass through one object once and in order. A digest gathers its message in Update and
 * writes the result in Final. The combined filters mirror each other: one packs and then
 * enciphers, the other deciphers and then unpacks.
 */
#include "net/Security.h"

#include "net/StreamCompression.h"
#include "util/Utf8.h"

#include <numeric>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace KORV {
namespace {

struct NullSecurity : Security {
    bool Update(Octets&) override { return true; }
};

// Fills the whole buffer, not only the bytes in use.
struct Random : Security {
    bool Update(Octets& o) override {
        if (RAND_bytes(o.buffer().data(), o.capacity()) != 1)
            throw InvalidOperationException("the system gives no random bytes");
        return true;
    }
};

struct ARCFourSecurity : Security {
    void SetParameter(Bytes key) override {
        if (key.empty()) throw ArgumentException("the cipher needs a key");
        std::iota(std::begin(m_perm), std::end(m_perm), 0);
        std::uint8_t j = 0;
        // A key shorter than 256 bytes is repeated: with 3 bytes, step 3 takes key[0] again. Bytes
        // after the 256th have no effect.
        for (int i = 0; i < 256; ++i) {
            j = static_cast<std::uint8_t>(j + m_perm[i] + key[i % key.size()]);
            std::swap(m_perm[i], m_perm[j]);
        }
        // A new key also restarts the key stream, so both ends must change keys at the same byte.
        m_index1 = m_index2 = 0;
    }
    bool Update(Octets& o) override {
        for (std::uint8_t& byte : o.buffer().first(o.size())) {
            // The index is a byte and wraps from 255 to 0, so it stays within the table.
            std::uint8_t& a = m_perm[++m_index1];
            std::uint8_t& b = m_perm[m_index2 = static_cast<std::uint8_t>(m_index2 + a)];
            std::swap(a, b);
            byte ^= m_perm[static_cast<std::uint8_t>(a + b)];
        }
        return true;
    }

private:
    std::uint8_t m_perm[256] = {};
    std::uint8_t m_index1 = 0, m_index2 = 0;
};

// Both digests gather the message first.
struct MD5Hash : Security {
    bool Update(Octets& o) override {
        m_message.append(o);
        return true;
    }
    void Final(Octets& digest) override {
        digest.resize(16);
        if (!EVP_Digest(m_message.bytes().data(), m_message.size(), digest.buffer().data(), nullptr,
                        EVP_md5(), nullptr))
            throw InvalidOperationException("MD5 is not available");
        // The next message starts empty, so one object can digest several.
        m_message.clear();
    }

protected:
    Octets m_message;
};

struct HMAC_MD5Hash : MD5Hash {
    ~HMAC_MD5Hash() override { m_key.wipe(); }
    void SetParameter(Bytes key) override {
        m_key.wipe();
        m_key.replace(key);
    }
    // Update is inherited, so the message is gathered as for the plain digest. The key stays for
    // later messages.
    void Final(Octets& digest) override {
        digest.resize(16);
        if (!HMAC(EVP_md5(), m_key.bytes().data(), m_key.size(), m_message.bytes().data(), m_message.size(),
                  digest.buffer().data(), nullptr))
            throw InvalidOperationException("MD5 is not available");
        m_message.clear();
    }

private:
    Octets m_key;
};

struct CompressARCFourSecurity : ARCFourSecurity {
    bool Update(Octets& o) override {
        // Packing comes first, because enciphered bytes hardly repeat and wouldn't shrink.
        o.replace(m_compress.Update(o));
        return ARCFourSecurity::Update(o);
    }

private:
    Compress m_compress;
};

struct DecompressSecurity : Security {
    bool Update(Octets& o) override {
        // The swap sets the packed bytes aside, so that o can take the unpacked ones.
        m_input.swap(o);
        o.clear();
        return m_decompress.Update(m_input, o);
    }

private:
    Octets m_input;
    Decompress m_decompress;
};

struct DecompressARCFourSecurity : DecompressSecurity {
    void SetParameter(Bytes key) override { m_arc4.SetParameter(key); }
    bool Update(Octets& o) override { return m_arc4.Update(o) && DecompressSecurity::Update(o); }

private:
    ARCFourSecurity m_arc4;
};

template <class Filter> std::unique_ptr<Security> create() { return std::make_unique<Filter>(); }

// The place in this table is the number that Create takes, 0 for RANDOM up to 7 for
// DECOMPRESSSECURITY, so a new order would change what the numbers mean.
constexpr struct {
    std::string_view name;
    std::unique_ptr<Security> (*create)();
} registry[] = {{"RANDOM", create<Random>},
                {"NULLSECURITY", create<NullSecurity>},
                {"ARCFOURSECURITY", create<ARCFourSecurity>},
                {"MD5HASH", create<MD5Hash>},
                {"HMAC_MD5HASH", create<HMAC_MD5Hash>},
                {"COMPRESSARCFOURSECURITY", create<CompressARCFourSecurity>},
                {"DECOMPRESSARCFOURSECURITY", create<DecompressARCFourSecurity>},
                {"DECOMPRESSSECURITY", create<DecompressSecurity>}};

} // namespace

std::unique_ptr<Security> Security::Create(std::string_view name) {
    // The table holds its names in capitals, so the name asked for is raised first.
    const std::string upper = utf8::toUpper(std::string(name));
    const auto* const found =
        std::ranges::find(registry, upper, [](const auto& entry) { return entry.name; });
    return found == std::end(registry) ? create<NullSecurity>() : found->create();
}

std::unique_ptr<Security> Security::Create(std::int32_t type) {
    return type >= 0 && type < std::ssize(registry) ? registry[type].create() : create<NullSecurity>();
}

} // namespace KORV
