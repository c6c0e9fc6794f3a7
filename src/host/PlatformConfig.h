#pragma once

#include "host/XmlElement.h"

#include <functional>
#include <vector>

// What was fixed when the application was built: the platform, and whom to ask for updates. Beside it lies
// the resource-update configuration that the update flow learns from there.
struct PlatformConfig {
    static TypeInfo Type;

    // The start says how shipped files are read (nothing: there is no such file). Each is read once, when it
    // is first asked for.
    using ReadShippedFile = std::function<std::optional<std::string>(const std::string& path)>;
    static void Init(ReadShippedFile readShippedFile);

    static std::string GetPlatForm() { return "android"; }

    // The root of "config/update_entry.xml", or its first child of that name, null without one. Throws when
    // the file can't be had.
    static Ref<XmlElement> GetUpdateEntryConfig(const std::optional<std::string>& configName = {});
    static std::string GetSpecialRegion(); // its attribute special_region

    static void SetResourceUpdateConfig(Ref<XmlElement> config);
    static Ref<XmlElement> GetResourceUpdateConfig(); // null until then
};

// Which sources the build was made from, as the shipped file "buildsvninfo.xml" has it. Without that file
// there is nothing in it.
struct BuildInfo {
    std::vector<std::pair<std::string, std::int32_t>> SvnVersionInfo; // names and revisions
    std::string SvnUrl;

    static const BuildInfo& Get();
};

// Writes all of that to the log, beside the version of the resources. Throws without a configuration for
// updates.
void LogVersionInfoAfterUpdate(std::string_view resourceVersion);
