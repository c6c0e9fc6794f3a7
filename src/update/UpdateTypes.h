#pragma once

#include "util/ParseNumber.h"
#include "util/ReturnTuple.h"

#include <cstdint>
#include <string>

// What all parts of the update pass around. A routine leaves its result in a holder that its caller owns.

namespace PatcherSpace {

struct VersionInfo {
    std::int32_t ver = -1; // negative: there is none

    static VersionInfo MakeInvalid() { return {}; }
    static VersionInfo FromString(std::string_view text) {
        return {parseNumber<std::int32_t>(text).value_or(-1)};
    }
    bool IsValid() const { return ver >= 0; }
    std::string ToString() const { return IsValid() ? std::to_string(ver) : "--"; }
    auto operator<=>(const VersionInfo&) const = default;
};

} // namespace PatcherSpace

struct ProgramVersionInfo {
    std::int32_t version;
    std::string descriptionName, descriptionContent;
};

namespace ProgramUpdate {

enum class ProgramUpdateRetcode : std::int32_t {
    NotSuccess, // nothing was updated, and the start goes on
    Success,
    Skip, // nor are the resources updated
    Fail,
    Retry // from the question to the directory on
};
using Result = ReturnTuple<ProgramUpdateRetcode>;

} // namespace ProgramUpdate

namespace UpdateMessageBox {

enum class MessageBoxType : std::int32_t { None, OK, YES_NO, OK_CANCEL }; // None has no button
enum class MessageBoxResult : std::int32_t { None, OK, YES, NO, CANCEL };
using Result = ReturnTuple<MessageBoxResult>;

} // namespace UpdateMessageBox
