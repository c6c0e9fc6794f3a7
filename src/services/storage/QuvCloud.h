#pragma once

#include "services/storage/Request.h"
#include "util/object/TypeInfo.h"

#include <vector>

namespace Nimbrel::QuvApi::Api {

struct Upload;

// The client of the publisher's object store. An operation waits for the service's reply and gives it as JSON
// text, or the empty text when the request failed. What it refuses by itself gets a reply of the same form.
class QuvCloud final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using Text = const std::string&;
    using Nullable = std::optional<std::string>;
    using Parameters = std::map<std::string, std::string>;
    using PostHandler = Common::PostHandler;
    static constexpr int ERROR_CODE_FILE_NOT_EXIST = -1, ERROR_CODE_NETWORK_ERROR = -2,
                         ERROR_CODE_PARAMETER_ERROE = -3;

    QuvCloud(int appId, Nullable secretId, Nullable secretKey, int timeOutSeconds);

    Nullable QUVAPI_CGI_URL = ""; // ends with a slash
    Nullable DETECTIONAPI_CGI_URL = "";
    int SLICE_UPLOAD_FILE_SIZE = 8388608; // a larger file goes in slices
    int SIGN_EXPIRED_TIME = 180;          // seconds
    int appId;
    Nullable secretId, secretKey;
    int timeOut; // milliseconds

    // Only recorded.
    Nullable PICAPI_CGI_URL = "";
    int HTTP_TIMEOUT_TIME = 60;

    // Signatures for many requests come from the game's server: the first two give the empty text.
    static std::string GetSignature(int, Text, Text, std::int64_t, Text) { return {}; }
    static std::string GetDetectionSignature(int, Text, Text, std::int64_t, Text) { return {}; }
    static std::string GetSignatureOnce(int appId, Text secretId, Text secretKey, Text remotePath,
                                        Text bucketName);
    std::int64_t getExpiredTime() const;

    std::string GetFileStat_WithSign(Text bucketName, Text remotePath, Text sign) const;
    std::string GetFolderStat_WithSign(Text bucketName, Text remotePath, Text sign) const;
    std::string GetFolderList_WithSign(Text bucketName, Text remotePath, Text sign,
                                       const Parameters& parameterDic) const;
    std::string Detection_WithDetectSign(Nullable bucketName, Nullable url, Text sign) const;
    std::string DetectionUrl_WithDetectSign(Nullable bucketName, const std::vector<Nullable>& urls,
                                            Text sign) const;

    // Uploads know the parameters "biz_attr", "insertOnly" and "slice_size". The callback hears of a whole
    // file in a later frame, and of a sliced one before this returns. What is refused at once is only logged.
    void UploadFile_WithSign(Text bucketName, Text remotePath, Text localPath, Text sign,
                             PostHandler callback, const Parameters& parameterDic) const;
    std::string UploadFile(Text bucketName, Text remotePath, Text localPath,
                           const Parameters& parameterDic) const; // signs by itself
    std::string UploadSliceList_WithSign(Text bucketName, Text remotePath, Text sign) const;
    static int getSliceSize(int sliceSize); // the nearest that the service takes
    static std::string computeUploadParts(Text localPath, int sliceSize); // a failure warns, and gives ""

    // Parameters.cpp: each of these passes one on, if the service knows its value.
    static void addInsertOnly(Common::Data& data, const Parameters& parameterDic);
    static void addPattern(Common::Data& data, const Parameters& parameterDic);
    static void addOrder(Common::Data& data, const Parameters& parameterDic);
    static void addAuthority(Common::Data& data, const Parameters& parameterDic);
    static void addCustomerHeaders(Common::Request::Headers& headers, const Parameters& parameterDic);
    static void setCustomerHeaders(Common::Request::Headers& headers, Text key, Text value);
    static bool isCustomerHeader(Text key);

private:
    std::optional<std::string> objectUrl(Text bucketName, Text remotePath) const; // none for an illegal path
    std::string ask(Common::HttpMethod method, const std::optional<std::string>& url,
                    const Common::Data& data, Text sign) const;
    std::string detect(const Nullable& bucketName, const char* key, const Common::Data& value,
                       Text sign) const;
    // Fills it in, but for its signature; or gives the reply that refuses it.
    std::optional<std::string> prepare(Upload& upload, Text bucketName, Text remotePath, Text localPath,
                                       const Parameters& parameterDic) const;
};

} // namespace Nimbrel::QuvApi::Api
