/*
 * Times computeUploadParts on a 64 MB file, against a plain OpenSSL SHA-1 over a file of the same
 * content. LargeFile writes the file before the timed loop and removes it afterwards.
 */
#include "native/File.h"
#include "services/storage/QuvCloud.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <openssl/evp.h>
#include <unistd.h>

namespace {

struct LargeFile {
    // The process id keeps runs at the same time from sharing a file.
    const std::string path =
        std::filesystem::temp_directory_path() / ("bench-upload-" + std::to_string(getpid()));
    LargeFile() { OrvelMobile::replaceFile(path, std::string(64 << 20, 'x')); }
    ~LargeFile() { std::filesystem::remove(path); }
};

void UploadPartsOf64MB(benchmark::State& state) {
    const LargeFile large;
    for (auto _ : state)
        benchmark::DoNotOptimize(Nimbrel::QuvApi::Api::QuvCloud::computeUploadParts(large.path, 1 << 20));
}
BENCHMARK(UploadPartsOf64MB)->Unit(benchmark::kMillisecond);

// For comparison.
void PlainSha1Of64MB(benchmark::State& state) {
    const LargeFile large;
    std::vector<char> piece(64 << 10);
    for (auto _ : state) {
        const OrvelMobile::File file(large.path);
        EVP_MD_CTX* context = EVP_MD_CTX_new();
        EVP_DigestInit_ex(context, EVP_sha1(), nullptr);
        // Ends when a read returns 0 at the end of the file. The offset advances by the bytes
        // really read, so a short read loses nothing.
        for (std::int64_t at = 0; const std::size_t count = file.read(piece.data(), piece.size(), at);
             at += count)
            EVP_DigestUpdate(context, piece.data(), count);
        // The length of a SHA-1 digest.
        unsigned char digest[20];
        EVP_DigestFinal_ex(context, digest, nullptr);
        EVP_MD_CTX_free(context);
    }
}
BENCHMARK(PlainSha1Of64MB)->Unit(benchmark::kMillisecond);

} // namespace
