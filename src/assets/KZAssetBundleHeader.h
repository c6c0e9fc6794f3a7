#pragma once

#include <cstdint>
#include <iosfwd>
#include <string>
#include <vector>

// What stands before the engine's data in each bundle: the bundles that it needs, and how it is to be kept.
struct KZAssetBundleHeader {
    enum class BundleSpecialType : std::int32_t { None, Material, Texture, Atlas };
    enum BundleOption { ManuallyResolve = 1, DonotReleaseRes = 2, SepFile = 4, DonotReleaseBundle = 8 };
    struct DepInfo {
        std::string name, path;
    };

    BundleSpecialType specialType = BundleSpecialType::None;
    std::int32_t option = 0;
    std::vector<DepInfo> deps;

    bool keepsBundle() const {
        return specialType == BundleSpecialType::Texture || option & DonotReleaseBundle;
    }

    // From a stream that has so many bytes left. Throws when they are no header.
    static KZAssetBundleHeader Load(std::istream& stream, std::int64_t length);
    std::string Save() const;
};
