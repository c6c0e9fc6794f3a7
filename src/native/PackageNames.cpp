#include "native/PackageNames.h"

#include <algorithm>
#include <fmt/format.h>

namespace OrvelMobile::PackageNames {

std::string fileOf(std::string_view name) { return fmt::format("package/{}.png", name); }

std::string_view withoutVariant(std::string_view name) { return name.substr(0, name.find('.')); }

bool isPackage(std::string_view name) {
    const std::string_view plain = withoutVariant(name);
    if (!std::ranges::count(required, plain) && !std::ranges::count(ofPlatforms, plain)) return false;
    if (plain == name) return true;

    // The name must do for a file, and not be that of another package's part.
    const std::string_view last = name.substr(name.rfind('.') + 1);
    const bool isPart =
        last.size() > 2 && last.starts_with("pk") && last.find_first_not_of("0123456789", 2) == last.npos;
    return !last.empty() && !isPart && name.size() <= 200 && name.find('\0') == name.npos;
}

} // namespace OrvelMobile::PackageNames
