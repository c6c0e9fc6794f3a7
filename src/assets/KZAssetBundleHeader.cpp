/*
 * Reads and writes the same layout: version, type, option and count as 32-bit integers, then the
 * name and path of each dependency, each after its length. Load and Save must change together.
 */
#include "assets/KZAssetBundleHeader.h"

#include "util/BinaryReaderEx.h"
#include "util/LittleEndian.h"

#include <fmt/format.h>

namespace {

constexpr std::int32_t cur_ver = 1;
constexpr std::int64_t fixedSize = 16;

} // namespace

KZAssetBundleHeader KZAssetBundleHeader::Load(std::istream& stream, std::int64_t length) {
    BinaryReaderEx reader(stream);
    KZAssetBundleHeader header;
    reader.ReadInt32(); // any version will do
    header.specialType = static_cast<BundleSpecialType>(reader.ReadInt32());
    header.option = reader.ReadInt32();
    const std::int32_t count = reader.ReadInt32();
    // Keeps a damaged count from driving the loop. With 20 bytes, (20 - 16) / 2 allows two
    // dependencies, and a count of 3 throws.
    if (count < 0 || count > (length - fixedSize) / 2) // each has two lengths at least
        throw FormatException(fmt::format("a bundle of {} bytes can't have {} dependencies", length, count));
    // Braces evaluate from left to right, so the name is read before the path.
    for (std::int32_t i = 0; i < count; ++i)
        header.deps.push_back({reader.ReadUTF8String(), reader.ReadUTF8String()});
    return header;
}

std::string KZAssetBundleHeader::Save() const {
    std::string bytes;
    for (const std::int32_t number :
         {cur_ver, static_cast<std::int32_t>(specialType), option, static_cast<std::int32_t>(deps.size())})
        appendLittleEndian(bytes, static_cast<std::uint32_t>(number));
    for (const DepInfo& dependency : deps)
        for (const std::string& text : {dependency.name, dependency.path})
            bytes += to7BitEncodedInt(text.size()) + text;
    return bytes;
}
