#pragma once

#include "util/object/TypeInfo.h"

namespace VQGameAssistant {

// Whether the game runs inside the desktop assistant. This build can't tell, and says no: so it is always a
// script that starts the assistant's input.
struct VqGameAssistantHelper {
    static inline constinit TypeInfo Type{describeStatic("VQGameAssistant.VqGameAssistantHelper")};

    static bool IsRunningInAssistant() { return false; }
    static bool IsCustomizedVersion() { return true; }
    static bool IsRunAsNormalVersion() { return false; }
    static bool IsRunningCustomizedVersionInAssistant() {
        return IsRunningInAssistant() && !IsRunAsNormalVersion();
    }
};

} // namespace VQGameAssistant
