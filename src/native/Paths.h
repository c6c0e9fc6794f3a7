#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace OrvelMobile {

// The path with forward slashes and without empty, "." and ".." parts. Nothing when it leads out of the
// folder that it is relative to.
std::optional<std::string> inside(std::string_view path);

// The form in which packages know the path: the same in lower case.
std::optional<std::string> unify(std::string_view path);

// The loose file for a path in a folder, whatever its letter case: the given spelling first, then folder by
// folder. A folder is listed again only when it has changed.
std::optional<std::string> findLoose(const std::string& folder, const std::string& path);

} // namespace OrvelMobile
