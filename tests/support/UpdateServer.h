/*
 * Plays both servers that a game asks for updates, with answers that a test can change while they
 * run. The directory server sends a compressed description, a version list and a server list; the
 * description names the address of the file server, and the list names the packs to fetch there.
 * Both handlers read one Offer behind a mutex, which tests reach through edit(). publish() works
 * out the packs for a new version, and fetched() tells afterwards which paths were requested.
 */
#pragma once

#include "native/Package.h"
#include "tests/net/GameServer.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TempFolder.h"
#include "util/MD5Helper.h"
#include "util/ZlibWrapper.h"

#include <set>

// A directory server and a file server on loopback, which publish the versions of a game's files.
class UpdateServer {
public:
    using Files = std::map<std::string, std::string>;

    // The bytes of a package with these files.
    static std::string packageOf(const Files& files, bool compress = true) {
        // Declared before the package, so it is destroyed after it: the file is closed by the time
        // its folder is deleted.
        const TempFolder folder;
        OrvelMobile::Package::create(folder / "made");
        OrvelMobile::Package package(folder / "made");
        for (const auto& [name, content] : files) package.add(name, content, compress);
        package.flush();
        // Read while the package is still open, hence the flush before it.
        return folder.read("made");
    }

    // What they answer, and how. A test changes it through `edit()->`.
    struct Offer {
        std::string program = "value='1' compatible_version='1' minimum_resource_version='0'"; // attributes
        std::string update = "method='msg'";                                                   // likewise
        std::vector<std::string> addresses;
        std::optional<std::string> description; // in place of the one made of those
        std::string versionList;
        Files files; // by their paths
        enum { Answers, IsSilent, ClosesEarly } directory = Answers;
        bool breaksOff = false; // no download gets beyond the middle
    };
    // Holds the lock for as long as it lives. In `edit()->x = y` that is until the end of the
    // statement; a named one holds it to the end of its scope. The mutex isn't recursive, so a
    // second edit() on the same thread must wait until the first is gone.
    struct Editing {
        std::unique_lock<std::mutex> lock;
        Offer* offer;
        Offer* operator->() const { return offer; }
    };
    Editing edit() { return {std::unique_lock(m_mutex), &m_offer}; }

    UpdateServer() { edit()->addresses = {url()}; }

    // Offers a pack from 0, and one from each earlier version.
    void publish(int version, const Files& changed) {
        // Adds the changes to what each earlier version lacks, then packs that anew. After
        // publish(1, {a}) and publish(2, {b}), the pack from 0 holds a and b, and the pack from 1
        // holds b alone.
        Files packs;
        for (auto& [from, since] : m_changedSince) {
            for (const auto& [name, content] : changed) since[name] = content;
            packs[std::to_string(from)] = packageOf(since);
        }
        // An empty entry, from which the next publish() starts to collect what this version lacks.
        m_changedSince[version];
        offerPacks(version, packs);
    }
    void offerPacks(int newest, const Files& packsByFrom) {
        // Locked throughout, so that no answer shows a half-written list. The list is started
        // afresh, but packs offered earlier stay in `files` and can still be fetched.
        const Editing offer = edit();
        offer->versionList = fmt::format("<versions newest='{}'>", newest);
        for (const auto& [from, pack] : packsByFrom) {
            offer->files[fmt::format("/game/res_{}_{}.bin", from, newest)] = pack;
            offer->versionList += fmt::format("<pack from='{}' size='{}' md5='{}'/>", from, pack.size(),
                                              MD5Helper::CalcMD5(pack));
        }
        offer->versionList += "</versions>";
    }

    std::string url(std::string_view path = "") const { return m_fileServer.url(path); }
    std::string address() const {
        return fmt::format("<address host='127.0.0.1' port='{}'/>", m_directory.port);
    }
    int questions() const { return m_directory.visits; }
    std::vector<HttpServer::Request> requests() { return m_fileServer.requests(); }

    // The paths that were asked for since the last call, each once, with a "+" if it was resumed.
    std::string fetched() {
        // Continues from m_seen, where the last call stopped. The map merges repeats and sorts by
        // path: a request for /a, then one for /a with a Range header, gives "/a+".
        const auto all = requests();
        std::map<std::string, bool> paths;
        for (; m_seen < all.size(); ++m_seen) paths[all[m_seen].path] |= !all[m_seen].header("Range").empty();
        std::string text;
        for (const auto& [path, isResumed] : paths)
            text += (text.empty() ? "" : " ") + path + (isResumed ? "+" : "");
        return text;
    }

private:
    void answerDirectory(Peer& client) {
        // A copy, so that the lock is free again before the client is served and a slow client
        // can't hold up edit().
        Offer offer = *edit().offer;
        if (offer.directory == Offer::ClosesEarly) return;
        std::string addresses;
        for (const std::string& address : offer.addresses)
            addresses += fmt::format("<address url='{}'/>", address);
        const std::string description = fmt::format(
            "<version {}><update {}/><description name='next' content='all is better'/>"
            "<resource_update packprefix='res_' packext='.bin' project='game'>{}</resource_update></version>",
            offer.program, offer.update, addresses);
        const auto pack = [](const std::string& text, KORV::Octets& packed, std::uint32_t& length) {
            packed.setString(*ZlibWrapper::compress(text, text.size() + 200));
            // The length of the plain text, not of the packed bytes.
            length = static_cast<std::uint32_t>(text.size());
        };
        KORV::DirInfo info;
        pack(offer.description.value_or(description), info.version, info.versionLength);
        pack(offer.versionList, info.versionList, info.versionListLength);
        pack("<servers/>", info.serverList, info.serverListLength);
        // A silent server gets here too, but sends nothing and goes on to wait for the client.
        if (offer.directory == Offer::Answers) client.send(info);
        client.receive(); // until it closes
    }

    std::string answerFile(const HttpServer::Request& request) {
        // Held until the reply is built, since `file` below refers into the offer.
        const Editing offer = edit();
        if (!offer->files.contains(request.path)) return HttpServer::reply("", 404);
        const std::string& file = offer->files[request.path];
        const std::string range = request.header("Range");
        if (range.empty()) {
            const std::string whole = HttpServer::reply(file);
            // The reply is made for the whole file and then loses the second half of the body: of
            // 10 bytes, the last 5 are missing.
            return offer->breaksOff ? whole.substr(0, whole.size() - file.size() / 2) : whole;
        }
        // Without this refusal a client could resume its way past the middle.
        if (offer->breaksOff) return HttpServer::reply("", 503);
        // Takes the start of the range and ignores an end: "bytes=5-" on a file of 10 bytes gives
        // the last 5, labelled "bytes 5-9/10", as the last position is inclusive.
        const std::size_t from = std::stoul(range.substr(range.find('=') + 1));
        return HttpServer::reply(
            file.substr(from), 206,
            fmt::format("Content-Range: bytes {}-{}/{}\r\n", from, file.size() - 1, file.size()));
    }

    std::mutex m_mutex;
    Offer m_offer;
    // Per version, the files that changed after it, with their newest content. Version 0 is there
    // from the start, so a full pack is offered with the first publish().
    std::map<int, Files> m_changedSince{{0, {}}};
    std::size_t m_seen = 0;
    // The servers come last, so that what their handlers use is built before them and destroyed
    // after them.
    HttpServer m_fileServer{[this](const auto& request) { return answerFile(request); }};
    GameServer m_directory{[this](Peer& client) { answerDirectory(client); }};
};
