#pragma once

#include "files/download/PathClaim.h"
#include "native/File.h"
#include "util/http/Response.h"

namespace Downloader {

// One attempt to fetch a URL into a file. It goes on where an earlier one ended, if the server still has the
// same version. Which version a partial file is of stands in a file beside it, until the file is complete.
class DownloadData {
public:
    struct FingerPrint {
        std::string timeStamp;
        std::int64_t fileSize = 0;
        bool operator==(const FingerPrint&) const = default;
    };
    static std::string fingerPrintPath(const std::string& file) { return file + ".fp"; }
    static void SaveFingerPrint(const std::string& file, const FingerPrint& print);
    static FingerPrint LoadFingerPrint(const std::string& file); // an empty one when it is missing or damaged

    // For a file that came in one piece. It takes the place of the old one, be that complete or partial.
    static void storeWhole(const std::string& file, std::string_view content);

    // Asks the server, decides whether to resume, and opens the file.
    DownloadData(Http::Request request, std::string downloadTo, std::chrono::milliseconds timeout,
                 std::stop_token stop);

    std::int64_t FileSize() const { return m_size; } // -1 when the server doesn't say
    std::int64_t position() const { return m_position; }
    const std::string& IPAddress() const { return m_ipAddress; }

    std::string_view readBlock(); // empty at the end; an end before the announced one is a WebException
    void append(std::string_view block);
    void CleanOnFinish(); // the file counts as complete from now on

private:
    void ask(std::int64_t from = 0);
    void askForWholeFile();
    FingerPrint offered() const;
    bool resume();
    bool askForRest(std::int64_t present);

    const Http::Request m_request;
    const std::string m_downloadTo;
    const std::chrono::milliseconds m_timeout;
    const std::stop_token m_stop;
    const PathClaim m_claim;
    std::optional<Http::Response> m_response; // none when nothing is left to fetch
    std::optional<OrvelMobile::File> m_file;
    std::int64_t m_size = -1, m_position = 0;
    std::string m_ipAddress;
};

} // namespace Downloader
