/*
 * Describes the hang point's type and lists the fields that are stored, each tied to the name it
 * is stored under.
 */
#include "world/assist/HangPointInfo.h"

#include "util/math/Stored.h"

namespace OmbraAssist {

constinit TypeInfo HangPointInfo::Type{describe<HangPointInfo, Object>("OmbraAssist.HangPointInfo")};

std::span<const Field> HangPointInfo::fields() {
    static constexpr Field all[]{
        stored<&HangPointInfo::name>("name"),
        stored<&HangPointInfo::hangObj>("hangObj"),
        stored<&HangPointInfo::offset>("offset"),
        stored<&HangPointInfo::rotation>("rotation"),
    };
    return all;
}

} // namespace OmbraAssist
