/*
 * Moves a caller's optional parameters into a request's data and headers. Values with fixed
 * choices go through passOn, which copies only what it knows; headers are picked by their name.
 */
#include "engine/Log.h"
#include "services/storage/QuvCloud.h"

#include <nlohmann/json.hpp>

namespace Nimbrel::QuvApi::Api {

namespace {

using Choices = std::initializer_list<std::string_view>;

bool isAmong(std::string_view text, Choices choices) {
    return std::ranges::find(choices, text) != choices.end();
}

// False when it is there, and has another value.
bool passOn(Common::Data& data, const QuvCloud::Parameters& parameters, const char* key, Choices choices) {
    const auto found = parameters.find(key);
    if (found == parameters.end()) return true;
    // The data stays untouched here, so a default that was set before survives.
    if (!isAmong(found->second, choices)) return false;
    data[key] = found->second;
    return true;
}

} // namespace

void QuvCloud::addInsertOnly(Common::Data& data, const Parameters& parameterDic) {
    if (!passOn(data, parameterDic, "insertOnly", {"0", "1"}))
        OmbraEngine::Log::info("insertOnly value error, please refer to the RestfullAPI, it will be ignored");
}

void QuvCloud::addPattern(Common::Data& data, const Parameters& parameterDic) {
    // Set first, so that a missing or unknown pattern lists both files and folders.
    data["pattern"] = "eListBoth";
    passOn(data, parameterDic, "pattern", {"eListFileOnly", "eListDirOnly"});
}

void QuvCloud::addOrder(Common::Data& data, const Parameters& parameterDic) {
    // Only "1" can replace this; anything else leaves "0", without a log.
    data["order"] = "0";
    passOn(data, parameterDic, "order", {"1"});
}

void QuvCloud::addAuthority(Common::Data& data, const Parameters& parameterDic) {
    // A wrong value is logged and left out, and the request goes on without it.
    if (!passOn(data, parameterDic, "authority", {"eInvalid", "eWRPrivate", "eWPrivateRPublic"}))
        OmbraEngine::Log::info("authority value error, please refer to the RestfullAPI");
}

void QuvCloud::addCustomerHeaders(Common::Request::Headers& headers, const Parameters& parameterDic) {
    for (const auto& [key, value] : parameterDic) setCustomerHeaders(headers, key, value);
}

void QuvCloud::setCustomerHeaders(Common::Request::Headers& headers, Text key, Text value) {
    // Other parameters share this dictionary, so a key that is no header is passed over silently.
    if (isCustomerHeader(key)) headers[key] = value;
}

bool QuvCloud::isCustomerHeader(Text key) {
    return key.starts_with("x-quv-meta-") ||
           isAmong(key, {"Cache-Control", "Content-Type", "Content-Disposition", "Content-Language"});
}

} // namespace Nimbrel::QuvApi::Api
