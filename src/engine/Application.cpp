#include "engine/Application.h"

#include <algorithm>

namespace OmbraEngine {

int LayerTable::NameToLayer(std::string_view name) const {
    const auto found = std::find(names.begin(), names.end(), name);
    return name.empty() || found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

} // namespace OmbraEngine
