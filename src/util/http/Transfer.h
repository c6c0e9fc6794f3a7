#pragma once

#include "util/http/ContentRange.h"
#include "util/http/Request.h"
#include "util/http/WebException.h"

#include <cstdint>
#include <curl/curl.h>
#include <memory>

// What Response and Client share; nobody else includes this.
namespace Http {

template <auto Free> struct Freed {
    void operator()(auto* handle) const { Free(handle); }
};
template <class T, auto Free> using Owned = std::unique_ptr<T, Freed<Free>>;

using Multi = Owned<CURLM, curl_multi_cleanup>;
Multi makeMulti();

// One request as the library carries it out, once it has joined a Multi.
class Transfer {
public:
    // Refuses a URL that is malformed, or whose scheme is neither HTTP's nor `otherScheme`.
    Transfer(Request request, std::string_view otherScheme);
    Transfer(const Transfer&) = delete;
    ~Transfer();

    void join(CURLM* multi); // until its end
    CURL* handle() const { return m_easy.get(); }
    bool isHttp() const { return m_scheme.starts_with("http"); }
    int status() const;
    std::int64_t contentLength() const;
    std::string header(const char* name) const;
    std::optional<ContentRange> part() const;

    // Why the answer is a failure, if it is: at the transfer's end, or without a result as far as it has
    // come.
    std::optional<WebException> judge(std::optional<CURLcode> result) const;

    std::vector<std::uint8_t> received; // of the body; whoever reads it takes it out
    bool hasAnswer = false;             // the headers that belong to the body are there

private:
    template <class Value> void set(CURLoption option, Value value);
    template <class Value> Value info(CURLINFO what) const;
    WebException failure(CURLcode result) const;
    std::optional<WebException> judgePart(bool hasEnded) const;
    void setUrl(std::string_view otherScheme);
    void setHeaders();
    void setForm();
    static std::size_t onHeader(char* data, std::size_t, std::size_t size, void* self);
    static std::size_t onBody(char* data, std::size_t, std::size_t size, void* self);

    Request m_request;
    std::string m_scheme;
    Owned<CURLU, curl_url_cleanup> m_url;
    Owned<curl_slist, curl_slist_free_all> m_headers;
    Owned<curl_mime, curl_mime_free> m_parts;
    char m_reason[CURL_ERROR_SIZE] = "";
    Owned<CURL, curl_easy_cleanup> m_easy; // points at all of the above
    CURLM* m_multi = nullptr;
    // How many had been followed when an answer's headers last came to their end.
    long m_redirectsAtLastHeaders = -1;
    std::int64_t m_bodySize = 0;
};

} // namespace Http
