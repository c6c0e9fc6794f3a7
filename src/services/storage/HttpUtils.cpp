/*
 * Checks and escapes the object store's paths before they become part of a URL.
 */
#include "services/storage/HttpUtils.h"

#include "engine/WWW.h"
#include "util/StringUtility.h"

#include <ranges>

namespace Nimbrel::QuvApi::Util {

std::string HttpUtils::StandardizationRemotePath(std::string remotePath) {
    if (remotePath.empty()) return {};
    if (!remotePath.starts_with('/')) remotePath.insert(remotePath.begin(), '/');
    if (!remotePath.ends_with('/')) remotePath += '/';
    // "photos" has become "/photos/" by now, while "a//b" is refused.
    const bool isLegal =
        remotePath.find("//") == remotePath.npos && remotePath.find_first_of("?*:|\\<>\"") == remotePath.npos;
    return isLegal ? remotePath : "";
}

std::string HttpUtils::encodeSegment(std::string_view segment) {
    // EscapeURL writes a space as "+", which in a path would mean a plus.
    return StringUtility::replaced(OmbraEngine::WWW::EscapeURL(segment), "+", "%20");
}

std::string HttpUtils::EncodeRemotePath(std::string_view remotePath) {
    // "a b//c/" becomes "/a%20b/c/", and an empty path "/".
    std::string encoded;
    for (const auto segment : std::views::split(remotePath, '/'))
        if (!segment.empty()) encoded += '/' + encodeSegment({segment.begin(), segment.end()});
    if (encoded.empty() || remotePath.ends_with('/')) encoded += '/';
    return encoded;
}

bool HttpUtils::hasDotSegment(std::string_view remotePath) {
    // The added slashes let the first and last segment match too; "a..b" doesn't.
    const std::string enclosed = '/' + std::string(remotePath) + '/';
    return enclosed.find("/./") != enclosed.npos || enclosed.find("/../") != enclosed.npos;
}

} // namespace Nimbrel::QuvApi::Util
