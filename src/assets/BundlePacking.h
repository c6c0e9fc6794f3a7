#pragma once

#include "engine/bundles/StoredClasses.h"

#include <functional>

namespace AssetUtility {

// The packed form of a bundle's text and of the files that it names (docs/bundles.md). The classes tell which
// attributes name one. Throws when the text is no bundle, and what `readFile` throws.
std::string packBundle(std::string_view text, const OmbraEngine::StoredClasses& classes,
                       const std::function<std::string(const std::string& name)>& readFile);

} // namespace AssetUtility
