/*
 * Turns the XML text of a sound info file into plain lists of banks and their events, which
 * FMODResourceManager then indexes. Parsing goes top down, from the root's attributes to each
 * bankInfo and its eventInfo elements, and keeps their order.
 */
#include "audio/FMODResourceInfo.h"

#include "engine/Log.h"
#include "host/XmlElement.h"
#include "util/StringUtility.h"
#include "util/object/Box.h"

#include <fmt/format.h>

namespace FMODHelper {

constinit TypeInfo FMODResourceInfo::Type{describe<FMODResourceInfo, Object>("FMODHelper.FMODResourceInfo")};
constinit TypeInfo FMODResourceInfo::BankInfo::Type{
    describeValue<BankInfo>("FMODHelper.FMODResourceInfo+BankInfo")};

namespace {

FMODResourceInfo::EventInfo parseEventInfo(pugi::xml_node element) {
    // The match is exact: "true", "1" or a missing attribute all give false.
    const auto isTrue = [&](const char* name) {
        return element.attribute(name).value() == std::string_view("True");
    };
    const pugi::xml_attribute path = element.attribute("eventPath");
    if (!path) throw FormatException("an eventInfo has no eventPath");
    // The path is put in lower case here because lookups rely on such keys. A length that is
    // missing or no number becomes 0.
    return {StringUtility::BetterToLower(path.value()), isTrue("isOneShot"),
            strToInt(element.attribute("length").value()).value_or(0), isTrue("is3D")};
}

} // namespace

// The try covers the parse of the text alone, so the FormatException of an event without a path
// leaves this method and no partial result is returned.
Ref<FMODResourceInfo> FMODResourceInfo::LoadFromXml(std::string_view xmlContent) {
    Ref<XmlElement> root;
    try {
        root = XmlElement::Parse(xmlContent);
    } catch (const FormatException& failure) {
        OmbraEngine::Log::error(fmt::format("FMODResourceInfo failed to load xml: {}", failure.what()));
        return nullptr;
    }

    const Ref<FMODResourceInfo> info = make<FMODResourceInfo>();
    if (const pugi::xml_attribute master = root->node.attribute("masterBankPath"))
        info->masterBankPath = master.value();
    // Missing attributes give empty strings, and a bank without an eventInfoList simply gets no
    // events, since pugixml answers for absent nodes with empty ones.
    for (const pugi::xml_node element : root->node.children("bankInfo")) {
        BankInfo& bank = info->bankInfoList.emplace_back();
        bank.bankPath = element.attribute("bankPath").value();
        bank.filePath = element.attribute("filePath").value();
        for (const pugi::xml_node event : element.child("eventInfoList").children("eventInfo"))
            bank.eventInfoList.push_back(parseEventInfo(event));
    }
    return info;
}

} // namespace FMODHelper
