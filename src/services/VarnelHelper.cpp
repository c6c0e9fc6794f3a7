/*
 * Finds the channel of the installation and remembers it. The copy in the persistent folder is
 * tried first, then the shipped channel.ini, whose channel is saved as the new copy. The result
 * stays with the running game, so later questions read no file. A copy counts only if its checksum
 * fits this device and application.
 */
#include "services/VarnelHelper.h"

#include "engine/Engine.h"
#include "files/DiskFiles.h"
#include "files/StreamingAssetHelper.h"
#include "host/GamePart.h"
#include "native/File.h"
#include "util/MD5Helper.h"

#include <filesystem>
#include <fmt/format.h>
#include <pugixml.hpp>
#include <sstream>

using OmbraEngine::Engine;
using OmbraEngine::guarded;

namespace {

constexpr const char *channelCache = "varnel_channel.xml",
                     *externalChannelFlag = "channel.forceexternal.flag";

// Without a value nobody has looked yet; an empty text means that no channel was found, and isn't
// looked for again.
struct InstallChannel {
    std::optional<std::string> id;
};

std::optional<std::string>& channelID() { return gamePart<InstallChannel>().id; }

std::filesystem::path persistentFile(const char* name) {
    return std::filesystem::path(Engine::current().application.persistentDataPath) / name;
}

// If this fails, the channel is still known for this run, and the next start tries to save it
// again.
void writePersistentFile(const char* name, std::string_view text) {
    guarded(name, [&] {
        std::filesystem::create_directories(persistentFile(name).parent_path());
        OrvelMobile::replaceFile(persistentFile(name), text);
    });
}

} // namespace

void VarnelHelper::PreUpdateInit() {
    InitChannelID();
    InitExternalChannelFlag();
}

void VarnelHelper::InitChannelID() {
    std::string channel = LoadChannelIDFromConfig();
    if (channel.empty()) {
        // An empty channel isn't saved, so the next start reads channel.ini again.
        channel = LoadOriginalChannelID();
        if (!channel.empty()) SaveChannelIDToConfig(channel);
    }
    channelID() = channel;
}

void VarnelHelper::InitExternalChannelFlag() {
    // That the file exists is enough, its content isn't looked at. Nothing here removes the copy,
    // so it stays when a later version no longer ships the flag.
    if (StreamingAssetHelper::ReadFileBytes(externalChannelFlag))
        writePersistentFile(externalChannelFlag, "true");
}

std::string VarnelHelper::GetInstallChannelID() {
    if (!channelID()) InitChannelID();
    // InitChannelID sets a value in each case, if only an empty one.
    return *channelID();
}

// Takes what follows the first '=' of the first line: "channel=1001 " gives "1001". The name
// before it isn't checked.
std::string VarnelHelper::LoadOriginalChannelID() {
    std::string line = StreamingAssetHelper::ReadFileText("channel.ini").value_or("");
    line = line.substr(0, line.find_first_of("\r\n"));
    // For a blank line the search gives npos, and npos + 1 is 0, so all of it is erased.
    line.erase(line.find_last_not_of(" \t\v\f") + 1);
    const std::size_t equals = line.find('=');
    return equals == line.npos ? "" : line.substr(equals + 1);
}

std::string VarnelHelper::LoadChannelIDFromConfig() {
    std::string text;
    if (const std::string path = persistentFile(channelCache); DiskFiles::isFile(path))
        guarded(channelCache, [&] { text = OrvelMobile::FileRange::wholeOf(path).read(); });
    pugi::xml_document document;
    // A missing or unreadable file leaves the text empty, which doesn't parse and ends here.
    if (!document.load_buffer(text.data(), text.size())) return {};
    const pugi::xml_node root = document.document_element();
    const std::string channel = root.attribute("channel").value();
    return root.attribute("checksum").value() == MakeChannelIDChecksum(channel) ? channel : "";
}

void VarnelHelper::SaveChannelIDToConfig(const std::string& channel) {
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("varnel_channel");
    root.append_attribute("channel") = channel.c_str();
    root.append_attribute("checksum") = MakeChannelIDChecksum(channel).c_str();
    std::ostringstream text;
    document.save(text);
    writePersistentFile(channelCache, text.str());
}

// It tells a copied file from one's own. The token is no secret.
std::string VarnelHelper::MakeChannelIDChecksum(const std::string& channel) {
    // Any change to this text, or another device identifier, makes saved copies invalid, and the
    // channel then comes from channel.ini again.
    const Engine& engine = Engine::current();
    return MD5Helper::CalcMD5(fmt::format("channel={}, deviceid={}, bundleid={}, token={}", channel,
                                          engine.systemInfo.deviceUniqueIdentifier,
                                          engine.application.identifier, "varnel"));
}
