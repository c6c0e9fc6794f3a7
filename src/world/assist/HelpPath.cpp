/*
 * Describes the component's type and its one stored field, the path, which no code here acts on.
 */
#include "world/assist/HelpPath.h"

#include "util/object/Field.h"

namespace OmbraAssist {

constinit TypeInfo HelpPath::Type{describe<HelpPath, ScriptBehaviour>("OmbraAssist.HelpPath")};

std::span<const Field> HelpPath::fields() {
    static constexpr Field all[]{stored<&HelpPath::path>("path")};
    return all;
}

} // namespace OmbraAssist
