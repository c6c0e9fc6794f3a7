#include "util/http/Transfer.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>

namespace Http {
namespace {

constexpr long standstillSeconds = 300;
constexpr std::size_t mostBytesHeld = 1 << 30; // a body may have no end

constexpr std::pair<CURLcode, Failure> failures[] = {
    {CURLE_COULDNT_RESOLVE_HOST, Failure::NameResolution},
    {CURLE_COULDNT_RESOLVE_PROXY, Failure::ProxyNameResolution},
    {CURLE_COULDNT_CONNECT, Failure::Connect},
    {CURLE_RECV_ERROR, Failure::Receive},
    {CURLE_GOT_NOTHING, Failure::Receive},
    {CURLE_SEND_ERROR, Failure::Send},
    {CURLE_HTTP_RETURNED_ERROR, Failure::ErrorStatus},
    {CURLE_PARTIAL_FILE, Failure::ConnectionClosed},
    {CURLE_PEER_FAILED_VERIFICATION, Failure::Trust},
    {CURLE_SSL_CONNECT_ERROR, Failure::SecureChannel},
    {CURLE_WEIRD_SERVER_REPLY, Failure::ProtocolViolation},
    {CURLE_OPERATION_TIMEDOUT, Failure::Timeout},
};

template <class T> T* made(T* handle) { return handle ? handle : throw std::bad_alloc(); }

void startLibrary() {
    static const CURLcode result = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (result != CURLE_OK) throw WebException(Failure::Unknown, curl_easy_strerror(result));
}

std::string escaped(const std::string& text) {
    const Owned<char, curl_free> result(
        made(curl_easy_escape(nullptr, text.c_str(), static_cast<int>(text.size()))));
    return result.get();
}

bool breaksLine(std::string_view text) {
    return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos;
}

Owned<CURLU, curl_url_cleanup> parsed(const std::string& text) { // null when it is malformed
    Owned<CURLU, curl_url_cleanup> url(made(curl_url()));
    if (breaksLine(text) || curl_url_set(url.get(), CURLUPART_URL, text.c_str(),
                                         CURLU_ALLOW_SPACE | CURLU_URLENCODE) != CURLUE_OK)
        url.reset();
    return url;
}

std::string partOf(CURLU* url, CURLUPart part, unsigned flags = 0) {
    char* text = nullptr;
    curl_url_get(url, part, &text, flags);
    const Owned<char, curl_free> owned(text);
    return text ? text : "";
}

} // namespace

// A password with a slash in it makes the URL malformed: then any "@" may be the end of the login.
std::string withoutLogin(const std::string& url) {
    const auto parts = parsed(url);
    if (parts && partOf(parts.get(), CURLUPART_USER).empty() &&
        partOf(parts.get(), CURLUPART_PASSWORD).empty())
        return url;
    const std::size_t colon = url.find(':');
    const bool hasScheme = colon != url.npos && url[colon + 1] == '/';
    const std::size_t start = hasScheme ? url.find_first_not_of('/', colon + 1) : 0;
    const std::size_t at = url.rfind('@', parts ? url.find_first_of("/?#", start) : url.npos);
    return at == url.npos || at < start ? url : url.substr(0, start) + url.substr(at + 1);
}

std::string fileUrl(const std::string& path) {
    std::string url = "file://";
    std::error_code none;
    for (const auto& name : std::filesystem::absolute(path, none).relative_path()) url += '/' + escaped(name);
    return url == "file://" ? url + '/' : url;
}

Multi makeMulti() {
    startLibrary();
    return Multi(made(curl_multi_init()));
}

template <class Value> void Transfer::set(CURLoption option, Value value) {
    if (const CURLcode result = curl_easy_setopt(handle(), option, value); result != CURLE_OK)
        throw failure(result);
}

Transfer::Transfer(Request request, std::string_view otherScheme) : m_request(std::move(request)) {
    startLibrary();
    m_easy.reset(made(curl_easy_init()));
    setUrl(otherScheme);
    setHeaders();
    if (m_request.form) setForm();
    if (m_request.body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_request.body->size()));
        set(CURLOPT_POSTFIELDS, m_request.body->data());
    }
    if (!m_request.proxy.empty()) set(CURLOPT_PROXY, m_request.proxy.c_str());

    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 50L);
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, standstillSeconds);
    set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(m_request.longestBody)); // if it is announced
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L); // its end doesn't wait for a name to be resolved
    set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    set(CURLOPT_ERRORBUFFER, m_reason);
    set(CURLOPT_HEADERFUNCTION, &onHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, &onBody);
    set(CURLOPT_WRITEDATA, this);
}

Transfer::~Transfer() {
    if (m_multi) curl_multi_remove_handle(m_multi, handle());
}

void Transfer::setUrl(std::string_view otherScheme) {
    m_url = parsed(m_request.url);
    if (m_url) m_scheme = partOf(m_url.get(), CURLUPART_SCHEME);
    if (!isHttp() && m_scheme != otherScheme)
        throw UriFormatException(fmt::format("Invalid URL \"{}\"", withoutLogin(m_request.url)));
    set(CURLOPT_CURLU, m_url.get());
}

void Transfer::setHeaders() {
    const auto add = [this](const std::string& line) {
        curl_slist* longer = made(curl_slist_append(m_headers.get(), line.c_str()));
        if (!m_headers) m_headers.reset(longer);
    };
    for (const auto& [name, value] : m_request.headers) {
        if (name.empty() || name.find(':') != name.npos || breaksLine(name) || breaksLine(value))
            throw ArgumentException(fmt::format("Invalid request header \"{}\"", name));
        add(value.empty() ? name + ';' : name + ": " + value); // "name:" would take the header out
    }
    add("Expect:"); // a large body doesn't wait for leave
    set(CURLOPT_HTTPHEADER, m_headers.get());
}

void Transfer::setForm() {
    const std::vector<FormField>& fields = *m_request.form;
    if (std::ranges::none_of(fields, &FormField::isBinary)) {
        std::string& body = m_request.body.emplace();
        for (const FormField& field : fields)
            body +=
                fmt::format("{}{}={}", body.empty() ? "" : "&", escaped(field.name), escaped(field.value));
        return;
    }
    m_parts.reset(made(curl_mime_init(handle())));
    for (const FormField& field : fields) {
        curl_mimepart* part = made(curl_mime_addpart(m_parts.get()));
        curl_mime_name(part, field.name.c_str());
        if (curl_mime_data(part, field.value.data(), field.value.size()) != CURLE_OK) throw std::bad_alloc();
        if (field.isBinary) curl_mime_filename(part, (field.name + ".dat").c_str());
    }
    set(CURLOPT_MIMEPOST, m_parts.get());
}

void Transfer::join(CURLM* multi) {
    if (m_scheme == "file") { // a pipe or a device would hold up all other transfers
        const std::string path = partOf(m_url.get(), CURLUPART_PATH, CURLU_URLDECODE);
        if (std::error_code none; !std::filesystem::is_regular_file(path, none))
            throw WebException(Failure::Unknown, fmt::format("There is no file \"{}\"", path));
    }
    if (const CURLMcode result = curl_multi_add_handle(multi, handle()); result != CURLM_OK)
        throw WebException(Failure::Unknown, curl_multi_strerror(result));
    m_multi = multi;
}

template <class Value> Value Transfer::info(CURLINFO what) const {
    Value value = 0;
    curl_easy_getinfo(handle(), what, &value);
    return value;
}

int Transfer::status() const { return static_cast<int>(info<long>(CURLINFO_RESPONSE_CODE)); }
std::int64_t Transfer::contentLength() const { return info<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T); }

std::string Transfer::header(const char* name) const {
    curl_header* found = nullptr;
    return curl_easy_header(handle(), name, 0, CURLH_HEADER, -1, &found) == CURLHE_OK ? found->value : "";
}

std::optional<ContentRange> Transfer::part() const {
    return status() == 206 ? ContentRange::parse(header("Content-Range")) : std::nullopt;
}

std::optional<WebException> Transfer::judge(std::optional<CURLcode> result) const {
    if (result && *result != CURLE_OK) return failure(*result);
    if (!isHttp()) return {};
    // The last answer's headers never came to their end, which the library takes for an empty body.
    if (m_redirectsAtLastHeaders != info<long>(CURLINFO_REDIRECT_COUNT))
        return WebException(Failure::ConnectionClosed, "The answer broke off within its headers");
    const int code = status();
    const bool hasNoContent = code == 204 || code == 205 || code == 304;
    if (hasNoContent ? m_request.wantsFile : code >= 300)
        return WebException(Failure::ErrorStatus, fmt::format("The server answered {}", code), code);
    return code == 206 ? judgePart(result.has_value()) : std::nullopt;
}

std::optional<WebException> Transfer::judgePart(bool hasEnded) const {
    const std::optional<ContentRange> range = part();
    const bool wasAskedFor = std::ranges::any_of(
        m_request.headers, [](const auto& line) { return curl_strequal(line.first.c_str(), "Range"); });
    if (!wasAskedFor && (!range || range->length() != range->fileSize))
        return WebException(Failure::ProtocolViolation, "The server sent only a part of the file");
    if (!range) return {};
    if (m_bodySize > range->length() || (contentLength() >= 0 && contentLength() != range->length()))
        return WebException(Failure::ProtocolViolation, "The server sent another part than it announced");
    if (hasEnded && m_bodySize < range->length())
        return WebException(Failure::ConnectionClosed, "The answer broke off within its body");
    return {};
}

WebException Transfer::failure(CURLcode result) const {
    const auto known = std::ranges::find(failures, result, &std::pair<CURLcode, Failure>::first);
    return {known == std::end(failures) ? Failure::Unknown : known->second,
            *m_reason ? m_reason : curl_easy_strerror(result), status() >= 400 ? status() : 0};
}

std::size_t Transfer::onHeader(char* data, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    const std::string_view line(data, size);
    if ((line != "\r\n" && line != "\n") || transfer.status() < 200) return size;
    transfer.m_redirectsAtLastHeaders = transfer.info<long>(CURLINFO_REDIRECT_COUNT);
    if (transfer.status() < 300) transfer.hasAnswer = true;
    return size;
}

std::size_t Transfer::onBody(char* data, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    transfer.hasAnswer = true;
    transfer.m_bodySize += static_cast<std::int64_t>(size);
    const std::int64_t longest = transfer.m_request.longestBody;
    if (longest > 0 && transfer.m_bodySize > longest) return CURL_WRITEFUNC_ERROR;
    if (transfer.received.size() + size > mostBytesHeld) return CURL_WRITEFUNC_ERROR;
    try {
        const auto* bytes = reinterpret_cast<const std::uint8_t*>(data);
        transfer.received.insert(transfer.received.end(), bytes, bytes + size);
    } catch (const std::bad_alloc&) {
        return CURL_WRITEFUNC_ERROR;
    }
    return size;
}

} // namespace Http
