/*
 * Chooses for the game and for the prologue which base packages to use: the shipped ones or a copy
 * in the assets folder. Both choices are made together on first need, by comparing the version
 * files, and are kept in activeBases until the game stops. The getters only read them. Choosing
 * can delete a copy from the disk, so it is more than a lookup.
 */
#include "update/version/ResourceBase.h"

#include "engine/Log.h"
#include "files/StreamingAssetHelper.h"
#include "host/StopGameCleaner.h"
#include "native/File.h"
#include "update/UpdateHelpers.h"

#include <array>
#include <filesystem>

namespace ProgramUpdate {
namespace {

struct ActiveResourceBaseInfo {
    std::string path;
    std::int32_t version;
    bool isCertain;
};
// Indexed by the prologue flag, false being 0 and true 1, so the order of the two matters.
std::optional<std::array<ActiveResourceBaseInfo, 2>> activeBases; // the game's, then the prologue's

bool meansPrologue(std::optional<bool> asked) { return asked.value_or(startConfig().UsePrologueRes); }

// Nothing, and an error in the log, when that throws.
std::optional<std::int32_t> tryReadingVersion(const std::function<std::int32_t()>& read) {
    std::optional<std::int32_t> version;
    OmbraEngine::guarded(std::string("while reading ") + resBaseVersionFile, [&] { version = read(); });
    return version;
}

std::int32_t parseBaseVersion(std::string_view content) {
    const Ref<XmlElement> root = XmlElement::Parse(content);
    // A base marked as fake counts as version 0 whatever its value says, so a copy with a higher
    // version wins over it.
    return root->node.attribute("fake") ? 0 : requiredNumber<std::int32_t>(root->node, "value");
}

// Keeps two cases apart that LoadResBaseVersion merges: 0 for a file that is missing or fake, and
// no value for one that can't be read. InitResBasePathRaw needs this to know whether it may
// delete.
std::optional<std::int32_t> readBaseVersion(ResBaseType type, bool prologue) {
    return tryReadingVersion([&] {
        const std::string name = std::string("/") + resBaseVersionFile;
        if (type == ResBaseType::SteamingAssets) {
            const auto text =
                StreamingAssetHelper::ReadFileText(StartConfig::GetResBaseRelativePath(prologue) + name);
            return text ? parseBaseVersion(*text) : 0;
        }
        const std::string file = startConfig().GetResBaseFullPath(type, prologue) + name;
        return std::filesystem::exists(file) ? parseBaseVersion(OrvelMobile::FileRange::wholeOf(file).read())
                                             : 0;
    });
}

// A copy whose version can't be read stays: it may be the only one that there is.
ActiveResourceBaseInfo InitResBasePathRaw(bool prologue) {
    const std::int32_t shipped = LoadResBaseVersion(ResBaseType::SteamingAssets, prologue);
    const auto extracted = readBaseVersion(ResBaseType::Assets, prologue);
    const std::string copy = startConfig().GetResBaseFullPath(ResBaseType::Assets, prologue);
    // With version 5 shipped, a copy of 7 is used, a copy of 5 is left alone but not used, and a
    // copy of 3 is deleted. A copy without a version file reads as 0 and is deleted too. If its
    // version can't be read, the shipped base is used and marked as uncertain.
    if (extracted && *extracted > shipped) return {copy, *extracted, true};
    if (extracted && *extracted < shipped)
        OmbraEngine::guarded("while deleting the old resource base",
                             [&] { std::filesystem::remove_all(copy); });
    return {startConfig().GetResBaseFullPath(ResBaseType::SteamingAssets, prologue), shipped,
            extracted.has_value()};
}

// The reference leads into activeBases and ends with the next choice or the stop of the game, so
// the public getters return copies.
const ActiveResourceBaseInfo& activeBase(std::optional<bool> bUsePrologueRes) {
    CheckInitResourceBasePath();
    return (*activeBases)[meansPrologue(bUsePrologueRes)];
}

} // namespace

std::int32_t LoadResBaseVersion(ResBaseType resBaseType, std::optional<bool> bUsePrologueRes) {
    return readBaseVersion(resBaseType, meansPrologue(bUsePrologueRes)).value_or(0);
}

std::int32_t LoadResBaseVersionContent(std::string_view content) {
    return tryReadingVersion([&] { return parseBaseVersion(content); }).value_or(0);
}

void InitResBasePath() {
    // The static makes the registration happen once per process, however often a base is chosen.
    // The reset makes the next game compare the versions again.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { activeBases.reset(); });
    // Always chooses anew, and handles both bases whichever is being played.
    activeBases = std::array{InitResBasePathRaw(false), InitResBasePathRaw(true)};
}

void CheckInitResourceBasePath() {
    if (!activeBases) InitResBasePath();
}

std::string GetActiveResBasePath(std::optional<bool> bUsePrologueRes) {
    return activeBase(bUsePrologueRes).path;
}
std::int32_t GetActiveResBaseVersion(std::optional<bool> bUsePrologueRes) {
    return activeBase(bUsePrologueRes).version;
}
bool IsActiveResBaseCertain(std::optional<bool> bUsePrologueRes) {
    return activeBase(bUsePrologueRes).isCertain;
}

} // namespace ProgramUpdate
