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

} // namespace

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

std::string Transfer::urlPart(CURLUPart part, unsigned flags) const {
    char* text = nullptr;
    curl_url_get(m_url.get(), part, &text, flags);
    const Owned<char, curl_free> owned(text);
    return text ? text : "";
}

void Transfer::setUrl(std::string_view otherScheme) {
    const std::string& url = m_request.url;
    m_url.reset(made(curl_url()));
    if (!breaksLine(url) && curl_url_set(m_url.get(), CURLUPART_URL, url.c_str(),
                                         CURLU_ALLOW_SPACE | CURLU_URLENCODE) == CURLUE_OK)
        m_scheme = urlPart(CURLUPART_SCHEME);
    if (!isHttp() && m_scheme != otherScheme)
        throw UriFormatException(fmt::format("Invalid URL \"{}\"", url));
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
        const std::string path = urlPart(CURLUPART_PATH, CURLU_URLDECODE);
        if (std::error_code none; !std::filesystem::is_regular_file(path, none))
            throw WebException(Failure::Unknown, fmt::format("There is no file \"{}\"", path));
    }
    if (const CURLMcode result = curl_multi_add_handle(multi, handle()); result != CURLM_OK)
        throw WebException(Failure::Unknown, curl_multi_strerror(result));
    m_multi = multi;
}

int Transfer::status() const {
    long code = 0;
    curl_easy_getinfo(handle(), CURLINFO_RESPONSE_CODE, &code);
    return static_cast<int>(code);
}

WebException Transfer::failure(CURLcode result) const {
    const auto known = std::ranges::find(failures, result, &std::pair<CURLcode, Failure>::first);
    return {known == std::end(failures) ? Failure::Unknown : known->second,
            *m_reason ? m_reason : curl_easy_strerror(result), status() >= 400 ? status() : 0};
}

std::size_t Transfer::onHeader(char* data, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    const std::string_view line(data, size);
    if ((line == "\r\n" || line == "\n") && transfer.status() / 100 == 2) transfer.hasAnswer = true;
    return size;
}

std::size_t Transfer::onBody(char* data, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    transfer.hasAnswer = true;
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
