#pragma once

#include "util/object/TypeInfo.h"

#include <optional>
#include <vector>

namespace FMODHelper {

// The sound info file (docs/sound.md): which bank holds which event, and where the banks lie.
class FMODResourceInfo final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    struct EventInfo {
        std::string eventPath; // in lower case
        bool isOneShot;
        std::int32_t length;
        bool is3D;
    };
    struct BankInfo {
        static TypeInfo Type;
        std::string bankPath, filePath;
        std::vector<EventInfo> eventInfoList;
    };

    // On any thread. A text that is no XML is an error in the log, and gives null; an event without a path
    // throws.
    static Ref<FMODResourceInfo> LoadFromXml(std::string_view xmlContent);

    std::optional<std::string> masterBankPath;
    std::vector<BankInfo> bankInfoList;
};

} // namespace FMODHelper
