#pragma once

#include <string>
#include <string_view>

// The paths of the object store, which have "/" between their segments.
namespace Nimbrel::QuvApi::Util::HttpUtils {

// A folder's path with a slash at both ends. Empty when a segment is empty or has one of ?*:|\<>"
std::string StandardizationRemotePath(std::string remotePath);

std::string EncodeRemotePath(std::string_view remotePath); // as URLs and signatures have it
std::string encodeSegment(std::string_view segment);

bool hasDotSegment(std::string_view remotePath); // "." or "..", which would lead out of the bucket

} // namespace Nimbrel::QuvApi::Util::HttpUtils
