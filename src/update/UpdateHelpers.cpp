/*
 * Gathers what the steps of the update share: the version from the shipped XML, the addresses to
 * download from, the texts and fractions of the progress, and the wait for disk space.
 * readShippedXml parses a file, and the functions whose names begin with required pick it apart
 * and throw a FormatException for what is absent. GetUpdateAddresses reads the servers from the
 * platform's configuration, and MakeDownloadFullUrls joins them to relative paths.
 */
#include "update/UpdateHelpers.h"

#include "files/AFileWrapper.h"
#include "files/StreamingAssetHelper.h"
#include "files/download/ProgramUpdateHelper.h"
#include "host/PlatformConfig.h"
#include "host/StopGameCleaner.h"
#include "host/lua/EntryPoint.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateMessageBox.h"

#include <fmt/format.h>
#include <limits>
#include <random>

namespace ProgramUpdate {

const StartConfig& startConfig() {
    const EntryPoint* application = EntryPoint::Instance();
    return application ? application->config
                       : throw NullReferenceException("the application has not started");
}

// Parses the file on the first call and then returns the kept value until the cleaner resets it,
// so don't hold the reference beyond that. If parsing throws, nothing is kept and the next call
// reads the file again.
const ProgramVersionInfo& GetProgramCurrentVersionInfo() try {
    static std::optional<ProgramVersionInfo> known;
    // A static is initialized once, so the cleaner is registered a single time however often this
    // is called.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { known.reset(); });
    if (known) return *known;
    const Ref<XmlElement> root = readShippedXml(localVersionFile);
    const pugi::xml_node description = requiredChild(root->node, "description");
    known = {requiredNumber<std::int32_t>(root->node, "value"), requiredText(description, "name"),
             requiredText(description, "content")};
    return *known;
} catch (const FormatException& failure) { // which would pass for a fault of the server's description
    throw InvalidOperationException(fmt::format("{} is malformed: {}", localVersionFile, failure.message()));
}

bool GetResBaseCanDowngrade() {
    // The temporary document lives to the end of this expression, long enough for saysTrue to read
    // from it. An absent attribute counts as false.
    return saysTrue(readShippedXml(localVersionFile)->node, "res_base_can_downgrade");
}

std::vector<std::string> MakeDownloadFullUrls(const std::string& configedUrl) {
    // A text with a colon is taken as a full address and used alone. Otherwise "a/b" with two
    // servers gives two URLs in the servers' order, and without servers the list is empty.
    if (configedUrl.find(':') != configedUrl.npos) return {configedUrl};
    std::vector<std::string> urls = ResourceUpdate::GetUpdateAddresses();
    for (std::string& url : urls) url += '/' + configedUrl;
    return urls;
}

std::string makeLauncherTempDir() { return startConfig().BaseAssetPath() + "/temp/launcher"; }

std::string FormatFileSize(std::int64_t size) { return ProgramUpdateHelper::FormatFileSize(size); }

std::string FormatProgressSize(std::int64_t finished, std::int64_t total) {
    return FormatFileSize(finished) + '/' + FormatFileSize(total);
}

double fractionOf(std::int64_t finished, std::int64_t total) {
    // The divisor is at least 1, so 0 of 0 gives 0 and not NaN. The result isn't clamped: 3 of 2
    // gives 1.5.
    return static_cast<double>(finished) / static_cast<double>(std::max<std::int64_t>(total, 1));
}

OmbraEngine::Routine EnsureDiskSpaceWithExtraSpaceCoroutine(std::int64_t needSize) {
    constexpr std::int64_t margin = 10 << 20;
    // The need is capped before the margin is added, so the sum can't overflow: at most it is the
    // largest 64-bit number.
    const std::int64_t need = std::min(needSize, std::numeric_limits<std::int64_t>::max() - margin) + margin;
    // The free space is measured anew in each round, so room made while the box was open ends the
    // loop.
    for (std::int64_t free;
         (free = AFileWrapper::exp_af_GetDiskFreeSpace(startConfig().BaseAssetPath())) < need;) {
        const std::string message = GameUpdateManager::GetString(
            "no disk space, {0} needed, {1} available", {FormatFileSize(need), FormatFileSize(free)});
        co_await UpdateMessageBox::Pop(message, UpdateMessageBox::MessageBoxType::OK);
        co_await OmbraEngine::nextFrame();
    }
}

Ref<XmlElement> readShippedXml(const std::string& path) {
    const auto text = StreamingAssetHelper::ReadFileText(path);
    return XmlElement::Parse(text ? *text : throw IOException(path + " is missing among the shipped files"));
}

pugi::xml_node requiredChild(pugi::xml_node element, const char* name) {
    const pugi::xml_node child = element.child(name);
    return child ? child : throw FormatException(fmt::format("{} has no {}", element.name(), name));
}

std::string requiredText(pugi::xml_node element, const char* attribute) {
    const pugi::xml_attribute found = element.attribute(attribute);
    // An attribute that is present but empty passes; only an absent one throws.
    return found ? found.value()
                 : throw FormatException(fmt::format("{} has no {}", element.name(), attribute));
}

} // namespace ProgramUpdate

std::vector<std::string> ResourceUpdate::GetUpdateAddresses() {
    std::vector<std::string> urls;
    if (const Ref<XmlElement> config = PlatformConfig::GetResourceUpdateConfig())
        for (const pugi::xml_node address : config->node.children("address"))
            urls.emplace_back(address.attribute("url").value());
    return urls;
}

std::string PatcherSpace::Utility::AddRandomParamToUrl(const std::string& url) {
    // The shift drops the lowest bit, which keeps a 32-bit number within the signed range. With
    // the number 5, "a" becomes "a?r=5", and "a?b=1" becomes "a?b=1&r=5".
    return fmt::format("{}{}r={}", url, url.find('?') == url.npos ? '?' : '&', std::random_device()() >> 1);
}
