/*
 * Reads from the shipped settings whether the service is on, and keeps that one switch for
 * isEnabled. Init ignores its other arguments.
 */
#include "services/ToskelWrapper.h"

#include "files/StreamingAssetHelper.h"
#include "host/XmlElement.h"
#include "util/Exceptions.h"
#include "util/StringUtility.h"

#include <fmt/format.h>

constinit TypeInfo ToskelWrapper::Type{describeStatic("ToskelWrapper")};

namespace {

constexpr const char* toskelSettings = "toskelconfig.xml";

bool s_Enable = true;

// Case and outer blanks don't count: " True " is true. A missing attribute reads as empty text and
// throws like any other word.
bool toskelSwitch(const XmlElement& root, const char* name) {
    std::string value = StringUtility::BetterToLower(root.node.attribute(name).value());
    value.erase(value.find_last_not_of(' ') + 1).erase(0, value.find_first_not_of(' '));
    if (value != "true" && value != "false")
        throw FormatException(fmt::format("{} of {} must be True or False", name, toskelSettings));
    return value == "true";
}

} // namespace

void ToskelWrapper::Init(std::string_view, bool, int, bool enable) { s_Enable = enable; }
bool ToskelWrapper::isEnabled() { return s_Enable; }

void ToskelWrapper::initFromSettings() {
    constexpr int environment = 1;
    const std::optional<std::string> text = StreamingAssetHelper::ReadFileText(toskelSettings);
    // Without the file the service counts as enabled.
    if (!text) return Init({}, false, environment, true);
    const Ref<XmlElement> root = XmlElement::Parse(*text);
    // Checked although Init ignores it: a malformed value throws before s_Enable changes.
    const bool debug = toskelSwitch(*root, "debug");
    Init(root->node.attribute("appid").value(), debug, environment, toskelSwitch(*root, "enable"));
}
