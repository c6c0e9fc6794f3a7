/*
 * Hands a file's content to a callback in blocks of up to 64 KiB, until a read gives nothing.
 */
#include "files/ReadToEnd.h"

#include <algorithm>
#include <fmt/format.h>

void readToEnd(const OrvelMobile::File& file,
               const std::function<void(std::string_view block, std::int64_t offset)>& take) {
    constexpr std::size_t blockSize = 64 << 10;
    // At least 1 GiB, since special files may report size 0 and still have content.
    const std::int64_t mostBytes = std::max<std::int64_t>(file.size(), 1 << 30);
    const auto block = std::make_unique_for_overwrite<char[]>(blockSize);
    for (std::int64_t at = 0; const std::size_t count = file.read(block.get(), blockSize, at); at += count) {
        if (at >= mostBytes) throw IOException(fmt::format("\"{}\" has no end", file.path()));
        take({block.get(), count}, at);
    }
}
