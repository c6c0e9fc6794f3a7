/*
 * Describes the component and its nested record to the type system and lists their stored members
 * by name.
 */
#include "effects/FxMultiParts.h"

#include "util/object/Field.h"

constinit TypeInfo FxMultiParts::Type{describe<FxMultiParts, OmbraEngine::ScriptBehaviour>("FxMultiParts")};
constinit TypeInfo FxMultiParts::HangToInfo::Type{describe<HangToInfo, Object>("FxMultiParts+HangToInfo")};

std::span<const Field> FxMultiParts::fields() {
    static constexpr Field all[]{stored<&FxMultiParts::hangToInfos>("hangToInfos")};
    return all;
}

std::span<const Field> FxMultiParts::HangToInfo::fields() {
    static constexpr Field all[]{
        // The strings are given separately from the members, so renaming a member leaves its
        // stored name as it was.
        stored<&HangToInfo::m_GfxPath>("m_GfxPath"),
        stored<&HangToInfo::hangPointName>("hangPointName"),
    };
    return all;
}
