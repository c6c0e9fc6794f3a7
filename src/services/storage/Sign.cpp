#include "services/storage/Sign.h"

#include "services/storage/Extension.h"
#include "services/storage/HttpUtils.h"
#include "util/Base64.h"
#include "util/Exceptions.h"

#include <fmt/format.h>
#include <openssl/hmac.h>
#include <random>

namespace Nimbrel::QuvApi::Common {

static std::string signedText(Sign::Text secretId, Sign::Text secretKey, const std::string& text) {
    if (secretId.empty() || secretKey.empty()) return "-1";
    unsigned char digest[20];
    if (!HMAC(EVP_sha1(), secretKey.data(), static_cast<int>(secretKey.size()),
              reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest, nullptr))
        throw InvalidOperationException("HMAC-SHA1 is not available");
    return Base64::encode(std::string(std::begin(digest), std::end(digest)) + text);
}

std::string Sign::Signature(int appId, Text secretId, Text secretKey, std::int64_t expired, Text fileId,
                            Text bucketName) {
    std::random_device chance;
    const int random = std::uniform_int_distribution(0, 2147483646)(chance);
    return signedText(secretId, secretKey,
                      fmt::format("a={}&k={}&e={}&t={}&r={}&f={}&b={}", appId, secretId, expired,
                                  Util::Extension::unixSecondsNow(), random, fileId, bucketName));
}

std::string Sign::Signature(int appId, Text secretId, Text secretKey, std::int64_t expired, Text bucketName) {
    return Signature(appId, secretId, secretKey, expired, "", bucketName);
}

std::string Sign::SignatureOnce(int appId, Text secretId, Text secretKey, Text remotePath, Text bucketName) {
    const std::string fileId =
        fmt::format("/{}/{}{}", appId, bucketName, Util::HttpUtils::EncodeRemotePath(remotePath));
    return Signature(appId, secretId, secretKey, 0, fileId, bucketName);
}

std::string Sign::DetectionSignature(int appId, Text secretId, Text secretKey, std::int64_t expired,
                                     Text bucketName, Text) {
    return signedText(secretId, secretKey,
                      fmt::format("a={}&b={}&k={}&t={}&e={}", appId, bucketName, secretId,
                                  Util::Extension::unixSecondsNow(), expired));
}

} // namespace Nimbrel::QuvApi::Common
