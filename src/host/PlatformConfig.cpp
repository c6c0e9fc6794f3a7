/*
 * Reads two shipped XML files through the function given to Init and keeps what they say in
 * `shipped`, so that later calls answer from memory. The update entry is parsed on first use and
 * serves the region, the directory server and any named child; the build information is filled
 * apart from it. Init has to come first: until then there is no reader, so asking for the update
 * entry throws, and the build information is kept as empty.
 */
#include "host/PlatformConfig.h"

#include "engine/Log.h"

#include <fmt/format.h>

using OmbraEngine::Log;

constinit TypeInfo PlatformConfig::Type{describeStatic("PlatformConfig")};

namespace {

struct Shipped {
    PlatformConfig::ReadShippedFile read;
    Ref<XmlElement> updateEntry;
    std::optional<BuildInfo> buildInfo;
} shipped;

Ref<XmlElement> resourceUpdateConfig;

// A missing child gives a null node and thus a null attribute in pugixml, so one test covers both;
// an attribute that is there but empty is returned as "".
std::string attributeOf(const Ref<XmlElement>& parent, const char* child, const char* name) {
    const pugi::xml_attribute found = parent->node.child(child).attribute(name);
    return found ? found.value() : throw FormatException(fmt::format("{} has no {}", child, name));
}

BuildInfo readBuildInfo() {
    BuildInfo info;
    const auto text = shipped.read ? shipped.read("buildsvninfo.xml") : std::nullopt;
    if (!text || text->empty()) return info;
    try {
        const Ref<XmlElement> root = XmlElement::Parse(*text);
        // Attributes whose value is no number are passed over. The revisions are gathered before
        // the URL is looked for, so they are still returned when that lookup fails.
        for (const pugi::xml_attribute entry : root->node.attributes())
            if (const auto number = strToInt(entry.value()))
                info.SvnVersionInfo.emplace_back(entry.name(), *number);
        info.SvnUrl = attributeOf(root, "svn_url", "path");
    } catch (const HostException& failure) {
        Log::warning(fmt::format("Exception occured when running GetBuildSvnInfoCached() in EntryPoint. "
                                 "Exception is: {}.",
                                 failure.what()));
    }
    return info;
}

std::string firstDirAddress() {
    const Ref<XmlElement> servers = PlatformConfig::GetUpdateEntryConfig("dir_server");
    if (!servers) throw FormatException("config/update_entry.xml has no dir_server");
    // A server entry without an address is allowed and shown as "--"; an address that lacks its
    // host or port throws.
    if (!servers->node.child("address")) return "--";
    const auto port = strToInt(attributeOf(servers, "address", "port"));
    if (!port) throw FormatException("the port of a dir_server is not a number");
    return fmt::format("{}:{}", attributeOf(servers, "address", "host"), *port);
}

} // namespace

// Assigning the whole struct also drops both cached results, so a second Init makes the files be
// read anew.
void PlatformConfig::Init(ReadShippedFile readShippedFile) { shipped = {std::move(readShippedFile)}; }

Ref<XmlElement> PlatformConfig::GetUpdateEntryConfig(const std::optional<std::string>& configName) {
    if (!shipped.updateEntry.get()) {
        const auto text = shipped.read ? shipped.read("config/update_entry.xml") : std::nullopt;
        if (!text) throw ArgumentException("config/update_entry.xml is missing among the shipped files");
        // Stored only once parsing has succeeded: after a failure the next call tries again.
        shipped.updateEntry = XmlElement::Parse(*text);
    }
    return configName.value_or("").empty() ? shipped.updateEntry : shipped.updateEntry->child(*configName);
}

std::string PlatformConfig::GetSpecialRegion() {
    return GetUpdateEntryConfig("")->node.attribute("special_region").value();
}

void PlatformConfig::SetResourceUpdateConfig(Ref<XmlElement> config) {
    resourceUpdateConfig = std::move(config);
}
Ref<XmlElement> PlatformConfig::GetResourceUpdateConfig() { return resourceUpdateConfig; }

const BuildInfo& BuildInfo::Get() {
    if (!shipped.buildInfo) shipped.buildInfo = readBuildInfo();
    return *shipped.buildInfo;
}

void LogVersionInfoAfterUpdate(std::string_view resourceVersion) {
    Log::info(
        fmt::format("update dir address: {}, post update version: {}", firstDirAddress(), resourceVersion));
    const BuildInfo& build = BuildInfo::Get();
    std::string revisions;
    for (const auto& [name, revision] : build.SvnVersionInfo)
        revisions += fmt::format("{} = {}, ", name, revision);
    Log::info("build svn info: " + revisions);
    if (build.SvnUrl.empty()) return;
    const std::string& url = build.SvnUrl;
    // The short form is the last two parts: "x/trunk/client" gives "trunk/client". With fewer than
    // two slashes secondLast is npos, and npos + 1 wraps to 0, which keeps the whole URL. A last
    // of 0 is caught beforehand, because last - 1 would wrap and search from the end again.
    const std::size_t last = url.rfind('/');
    const std::size_t secondLast =
        last == 0 || last == std::string::npos ? std::string::npos : url.rfind('/', last - 1);
    Log::info(fmt::format("build svn url is: {}, short: {}", url, url.substr(secondLast + 1)));
}
