#pragma once

#include <string>
#include <string_view>

// The packages of a game. Each is named after the virtual folder that it stands for; "data.hd" is the variant
// "hd" of "data".
namespace OrvelMobile::PackageNames {

inline constexpr std::string_view required[] = {"3rd",    "arts",   "configs", "data",  "lua",     "maps",
                                                "models", "scenes", "shaders", "sound", "surfaces"};
inline constexpr std::string_view ofPlatforms[] = {"platwin", "platios", "platandroid"};

std::string fileOf(std::string_view name);              // "package/data.png", in the folder of a layer
std::string_view withoutVariant(std::string_view name); // "data" of "data.hd"
bool isPackage(std::string_view name);                  // one of those above, or a variant of one

} // namespace OrvelMobile::PackageNames
