/*
 * Starts waiting for the events of another node, and finishes once they have.
 */
#include "world/drama/WEventPlayOther.h"

#include "engine/Log.h"
#include "util/object/Field.h"

namespace WDE {

constinit TypeInfo WEventPlayOther::Type{describe<WEventPlayOther, WEvent>("WDE.WEventPlayOther")};

std::span<const Field> WEventPlayOther::fields() {
    static constexpr Field all[]{stored<&WEventPlayOther::eventObj>("eventObj")};
    return all;
}

// Without eventObj nothing is awaited, so finishWithAwaited leaves it running.
void WEventPlayOther::OnStart() {
    if (eventObj)
        waitFor(*eventObj);
    else
        OmbraEngine::Log::error(ToString() + " has no eventObj to wait for");
}

} // namespace WDE
