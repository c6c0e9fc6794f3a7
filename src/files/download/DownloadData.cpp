/*
 * Runs one attempt at fetching a URL into a file. The constructor claims the path, asks the
 * server, and compares the offered time stamp and size with those stored beside a partial file, to
 * go on at its end or start anew. The caller then alternates readBlock and append until a block is
 * empty, and calls CleanOnFinish last. The fingerprint file marks the data as partial: it is there
 * before the first byte is written and goes after the last one is synced.
 */
#include "files/download/DownloadData.h"

#include "util/ParseNumber.h"

#include <filesystem>
#include <fmt/format.h>
#include <pugixml.hpp>

using Http::Failure;
using Http::WebException;
using OrvelMobile::File;

namespace Downloader {
namespace {

constexpr std::size_t downloadBlockSize = 32768;

std::string withEntities(std::string_view text) {
    // Both lists have the same order, since the index found in one picks from the other. Going
    // letter by letter keeps the ampersand of an inserted entity from being escaped again.
    constexpr std::string_view special = "<>&\"'", entities[] = {"&lt;", "&gt;", "&amp;", "&quot;", "&apos;"};
    std::string result;
    for (const char& letter : text)
        result += special.find(letter) == special.npos ? std::string_view(&letter, 1)
                                                       : entities[special.find(letter)];
    return result;
}

WebException endedEarly() { return {Failure::ConnectionClosed, "date transfer not completed"}; }

} // namespace

void DownloadData::SaveFingerPrint(const std::string& file, const FingerPrint& print) {
    OrvelMobile::replaceFile(fingerPrintPath(file),
                             fmt::format("<finger_print time_stamp=\"{}\"\nfile_size=\"{}\"/>\n",
                                         withEntities(print.timeStamp), print.fileSize));
}

DownloadData::FingerPrint DownloadData::LoadFingerPrint(const std::string& file) {
    pugi::xml_document document;
    if (!document.load_file(fingerPrintPath(file).c_str())) return {};
    const pugi::xml_attribute stamp = document.document_element().attribute("time_stamp");
    const auto size =
        parseBareNumber<std::int64_t>(document.document_element().attribute("file_size").value());
    // The empty print has size 0. It can't match in resume, which gets to the comparison only with
    // an offered size of at least 1.
    return stamp && size ? FingerPrint{stamp.value(), *size} : FingerPrint();
}

void DownloadData::storeWhole(const std::string& file, std::string_view content) {
    const PathClaim claim(file);
    OrvelMobile::replaceFile(file, content);
    // Until the fingerprint is gone, the new content still counts as partial.
    if (std::error_code none; std::filesystem::is_regular_file(fingerPrintPath(file), none))
        OrvelMobile::deleteFile(fingerPrintPath(file));
}

DownloadData::DownloadData(Http::Request request, std::string downloadTo, std::chrono::milliseconds timeout,
                           std::stop_token stop)
    : m_request(std::move(request)),
      m_downloadTo(std::move(downloadTo)),
      m_timeout(timeout),
      m_stop(std::move(stop)),
      m_claim(m_downloadTo, m_stop) {
    if (m_downloadTo.empty()) throw ArgumentException("The destination path is empty.");
    ask();
    askForWholeFile();
    m_ipAddress = m_response->serverAddress();

    if (!resume()) { // in this order: at no moment does the old file pass for complete, or for the new one
        OrvelMobile::deleteFile(m_downloadTo);
        SaveFingerPrint(m_downloadTo, offered());
    }
    // OpenOrCreate keeps the bytes that a resumed download builds on. After the deletion above it
    // makes an empty file.
    m_file.emplace(m_downloadTo, File::Mode::OpenOrCreate);
}

void DownloadData::ask(std::int64_t from) {
    Http::Request request = m_request;
    request.wantsFile = true;
    if (from > 0) request.headers["Range"] = fmt::format("bytes={}-", from);
    m_response.emplace(std::move(request), m_timeout, m_stop);
    // A 206 announces the length of the part alone: of 5000 bytes asked for from 3000 on,
    // contentLength is 2000, and m_size must stay 5000. With another status the body is the whole
    // file, even if a range was asked for.
    const bool isWhole = from == 0 || m_response->status() != 206;
    if (isWhole && m_response->contentLength() >= 0) m_size = m_response->contentLength();
}

void DownloadData::askForWholeFile() {
    try {
        ask();
    } catch (const WebException& failure) {
        const std::string url = Http::withoutLogin(m_request.url);
        if (failure.status == 404)
            throw ArgumentException(
                fmt::format("Could not download \"{}\" - a web page was returned from the web server.", url));
        // In FTP, 426 means a closed connection. As an HTTP status it means something else, so an
        // ErrorStatus goes on to the general message.
        if (failure.status == 426 && failure.failure != Failure::ErrorStatus)
            throw ArgumentException(
                fmt::format("Could not download \"{}\" - FTP server closed the connection.", url));
        throw ArgumentException(fmt::format("Error downloading \"{}\": {}", url, failure.message()));
    }
}

DownloadData::FingerPrint DownloadData::offered() const {
    return {m_response->header("Last-Modified"), m_size};
}

// When these two can't, the response is that of the whole file.
bool DownloadData::resume() {
    std::error_code missing;
    const auto present = static_cast<std::int64_t>(std::filesystem::file_size(m_downloadTo, missing));
    // Without an announced size m_size is -1, so present > m_size holds and nothing is resumed.
    if (missing || present == 0 || present > m_size || !m_response->isHttp() ||
        LoadFingerPrint(m_downloadTo) != offered())
        return false;

    // An earlier run may have written everything without reaching CleanOnFinish. With no response,
    // readBlock is empty at once, and as m_position equals m_size this is a proper end.
    if (present == m_size)
        m_response.reset();
    else if (!askForRest(present))
        return false;
    // Set only on success; otherwise it stays 0 and append starts at the beginning of the new
    // file.
    m_position = present;
    return true;
}

bool DownloadData::askForRest(std::int64_t present) {
    // Read before ask replaces m_response, which is where offered takes the header from.
    const std::string wanted = offered().timeStamp;
    try {
        ask(present);
        // The server ignored the range, and the response in hand already is that of the whole
        // file.
        if (m_response->status() != 206) return false;
        const std::optional<Http::ContentRange> part = m_response->part();
        const std::string stamp = offered().timeStamp; // a part needn't repeat it
        if (part && part->first == present && part->fileSize == m_size && (stamp.empty() || stamp == wanted))
            return true;
    } catch (const WebException& failure) {
        // The server refused the range, or answered it in a broken way. Other failures go to the
        // caller, and the partial file stays for a later attempt.
        if (failure.status != 416 && failure.failure != Failure::ProtocolViolation) throw;
    }
    // The response in hand is a part that doesn't fit, or there is none, so the file is requested
    // again from its start.
    askForWholeFile();
    return false;
}

std::string_view DownloadData::readBlock() try {
    const std::string_view block = m_response ? m_response->read(downloadBlockSize) : std::string_view();
    // This relies on the caller having appended the earlier blocks, as append moves m_position.
    // With m_size at -1 the test is never true, and the file ends where the stream does.
    if (block.empty() && m_position < m_size) throw endedEarly();
    return block;
} catch (const WebException& failure) {
    if (failure.failure == Failure::ConnectionClosed) throw endedEarly();
    if (failure.failure == Failure::ProtocolViolation) // what was written is not to be resumed
        OrvelMobile::deleteFile(m_downloadTo);
    throw;
}

void DownloadData::append(std::string_view block) {
    // The offset is explicit, so a resumed file goes on at its old end: with 3000 bytes present, a
    // first block of 500 fills 3000 to 3499.
    m_file->write(block, m_position);
    m_position += std::ssize(block);
}

void DownloadData::CleanOnFinish() {
    // The content must be on the disk before the fingerprint goes, or a power failure could leave
    // a short file that counts as complete.
    m_file->sync();
    OrvelMobile::deleteFile(fingerPrintPath(m_downloadTo));
}

} // namespace Downloader
