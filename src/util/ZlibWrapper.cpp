#include "util/ZlibWrapper.h"

#include <algorithm>
#include <zlib.h>

namespace ZlibWrapper {
namespace {

// Callers may be generous with the size, but beyond 64 MB it has to be within reach of the data: zlib packs
// at most 1032 bytes into one.
bool isPlausible(std::int64_t size, std::string_view data) {
    return size >= 0 &&
           size <= std::max<std::int64_t>(64 << 20, 1032 * static_cast<std::int64_t>(data.size()));
}

std::optional<std::string> convert(decltype(&::compress) conversion, std::string_view data,
                                   std::int64_t size) {
    if (!isPlausible(size, data)) return {};
    std::string output(size, '\0');
    uLongf written = output.size();
    const int result = conversion(reinterpret_cast<Bytef*>(output.data()), &written,
                                  reinterpret_cast<const Bytef*>(data.data()), data.size());
    if (result == Z_MEM_ERROR) throw std::bad_alloc(); // which says nothing about the data
    if (result != Z_OK) return {};
    return output;
}

} // namespace

std::optional<std::string> compress(std::string_view data, std::int64_t compressedDataSize) {
    return convert(::compress, data, compressedDataSize);
}

std::optional<std::string> uncompress(std::string_view data, std::int64_t uncompressedDataSize) {
    return convert(::uncompress, data, uncompressedDataSize);
}

} // namespace ZlibWrapper
