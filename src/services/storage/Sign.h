#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What the object store wants as "Authorization": in Base64, the HMAC-SHA1 of a text that says what is
// allowed, and that text. Without a secret id or key it is "-1". Expiries are Unix seconds.
namespace Nimbrel::QuvApi::Common::Sign {

using Text = std::string_view;

std::string Signature(int appId, Text secretId, Text secretKey, std::int64_t expired, Text fileId,
                      Text bucketName);
std::string Signature(int appId, Text secretId, Text secretKey, std::int64_t expired,
                      Text bucketName); // any file
std::string SignatureOnce(int appId, Text secretId, Text secretKey, Text remotePath, Text bucketName);
std::string DetectionSignature(int appId, Text secretId, Text secretKey, std::int64_t expired,
                               Text bucketName, Text url);

} // namespace Nimbrel::QuvApi::Common::Sign
