/*
 * Builds the object store's requests and hands them to Request or, for files, to Upload. Questions
 * go from objectUrl through ask, and detections through detect. Both uploads run prepare first,
 * which either refuses or fills the Upload, and then choose by the file's length between one piece
 * and slices. What is refused here becomes a JSON reply with code and message, like the one that
 * ownReply makes, and nothing is sent.
 */
#include "services/storage/QuvCloud.h"

#include "engine/Log.h"
#include "services/storage/Extension.h"
#include "services/storage/HttpUtils.h"
#include "services/storage/Sign.h"
#include "services/storage/Upload.h"
#include "util/ParseNumber.h"

#include <filesystem>
#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Nimbrel::QuvApi::Api {

using Common::Data;
using Common::HttpMethod;
using OmbraEngine::Log;
namespace HttpUtils = Util::HttpUtils;

constinit TypeInfo QuvCloud::Type{describe<QuvCloud, Object>("Nimbrel.QuvApi.Api.QuvCloud")};

namespace {

constexpr int megabyte = 1 << 20;

std::string ownReply(int code, std::string_view message) {
    return Data{{"code", code}, {"message", message}}.dump();
}

std::string illegalPathReply() {
    return ownReply(QuvCloud::ERROR_CODE_PARAMETER_ERROE, "ERROR_CODE_PARAMETER_ERROE,remotePath illegal");
}

std::string parameterOr(const QuvCloud::Parameters& parameters, const char* key, std::string otherwise) {
    const auto found = parameters.find(key);
    return found == parameters.end() ? otherwise : found->second;
}

int sliceSizeOf(const QuvCloud::Parameters& parameters) {
    // A missing slice_size means one megabyte. Text that is no integer throws, while a number of
    // unfit size is brought into range.
    if (const auto size = parseNumber<int>(parameterOr(parameters, "slice_size", std::to_string(megabyte))))
        return QuvCloud::getSliceSize(*size);
    throw FormatException("the parameter slice_size is no integer");
}

// Keeps a missing text apart from an empty one: it becomes JSON's null.
Data textOrNull(const QuvCloud::Nullable& text) { return text ? Data(*text) : Data(); }

} // namespace

// The seconds become milliseconds in 64 bits and are then clamped: 3,000,000 seconds would be
// 3,000,000,000, and end as INT_MAX.
QuvCloud::QuvCloud(int appId, Nullable secretId, Nullable secretKey, int timeOutSeconds)
    : appId(appId),
      secretId(std::move(secretId)),
      secretKey(std::move(secretKey)),
      timeOut(
          static_cast<int>(std::clamp<std::int64_t>(timeOutSeconds * std::int64_t{1000}, INT_MIN, INT_MAX))) {
}

std::string QuvCloud::GetSignatureOnce(int appId, Text secretId, Text secretKey, Text remotePath,
                                       Text bucketName) {
    return Common::Sign::SignatureOnce(appId, secretId, secretKey, remotePath, bucketName);
}

std::int64_t QuvCloud::getExpiredTime() const {
    return Util::Extension::unixSecondsNow() + SIGN_EXPIRED_TIME;
}

// ---- Questions

std::optional<std::string> QuvCloud::objectUrl(Text bucketName, Text remotePath) const {
    // Checked before encoding, on the segments as the caller wrote them. Nothing comes back if
    // either has "." or "..", and the callers turn that into a refusal.
    if (HttpUtils::hasDotSegment(bucketName) || HttpUtils::hasDotSegment(remotePath)) return {};
    // The bucket is encoded as a single segment, while the path brings its own leading slash.
    return fmt::format("{}{}/{}{}", QUVAPI_CGI_URL.value_or(""), appId, HttpUtils::encodeSegment(bucketName),
                       HttpUtils::EncodeRemotePath(remotePath));
}

std::string QuvCloud::ask(HttpMethod method, const std::optional<std::string>& url, const Data& data,
                          Text sign) const {
    return url ? Common::Request::SendRequest(*url, data, method, {{"Authorization", sign}}, timeOut)
               : illegalPathReply();
}

std::string QuvCloud::GetFileStat_WithSign(Text bucketName, Text remotePath, Text sign) const {
    return ask(HttpMethod::Get, objectUrl(bucketName, remotePath), {{"op", "stat"}}, sign);
}

std::string QuvCloud::GetFolderStat_WithSign(Text bucketName, Text remotePath, Text sign) const {
    // A folder is told from a file by its closing slash, so "photos" is asked for as "/photos/".
    // An illegal path comes back empty.
    const std::string folder = HttpUtils::StandardizationRemotePath(remotePath);
    return folder.empty() ? illegalPathReply() : GetFileStat_WithSign(bucketName, folder, sign);
}

std::string QuvCloud::GetFolderList_WithSign(Text bucketName, Text remotePath, Text sign,
                                             const Parameters& parameterDic) const {
    const std::string folder = HttpUtils::StandardizationRemotePath(remotePath);
    const std::string prefix = parameterOr(parameterDic, "prefix", "");
    const std::optional<std::string> url = objectUrl(bucketName, folder);
    if (folder.empty() || !url || HttpUtils::hasDotSegment(prefix)) return illegalPathReply();
    // Text that is no number becomes 0, and so fails the same range check as 0 or 1001.
    const int num = parseNumber<int>(parameterOr(parameterDic, "num", "1000")).value_or(0);
    if (num < 1 || num > 1000) return ownReply(ERROR_CODE_PARAMETER_ERROE, "parameter num value invalidate");

    Data query{{"op", "list"}, {"num", num}};
    // Sent only if the caller gave them, with no default in their place.
    for (const char* key : {"context", "list_flag"})
        if (parameterDic.contains(key)) query[key] = parameterDic.at(key);
    // The prefix follows the folder's closing slash and is encoded as one segment, so it is
    // matched as the start of a name.
    return ask(HttpMethod::Get, *url + HttpUtils::encodeSegment(prefix), query, sign);
}

std::string QuvCloud::UploadSliceList_WithSign(Text bucketName, Text remotePath, Text sign) const {
    return ask(HttpMethod::Post, objectUrl(bucketName, remotePath), {{"op", "upload_slice_list"}}, sign);
}

std::string QuvCloud::detect(const Nullable& bucketName, const char* key, const Data& value,
                             Text sign) const {
    return Common::Request::SendRequest(
        DETECTIONAPI_CGI_URL.value_or(""),
        {{"appid", appId}, {"bucket", textOrNull(bucketName)}, {key, value}}, HttpMethod::Post,
        {{"Content-Type", "application/json"}, {"Authorization", sign}}, timeOut);
}

std::string QuvCloud::Detection_WithDetectSign(Nullable bucketName, Nullable url, Text sign) const {
    return detect(bucketName, "url", textOrNull(url), sign);
}

std::string QuvCloud::DetectionUrl_WithDetectSign(Nullable bucketName, const std::vector<Nullable>& urls,
                                                  Text sign) const {
    Data list = Data::array();
    // A missing address stays in the list as null, so the places in it match those of the caller's
    // list.
    for (const Nullable& url : urls) list.push_back(textOrNull(url));
    return detect(bucketName, "url_list", list, sign);
}

// ---- Uploads

int QuvCloud::getSliceSize(int sliceSize) {
    // Below a megabyte the size is kept, but at least 65536; from there on it is cut to whole
    // megabytes, at most three. 10,000 gives 65,536, 500,000 stays, 2.5 megabytes give 2 and 10
    // give 3.
    return sliceSize < megabyte ? std::max(sliceSize, 65536) : std::min(sliceSize / megabyte, 3) * megabyte;
}

// A failure to read the file, if it is a HostException, is logged and gives an empty text instead
// of reaching the caller.
std::string QuvCloud::computeUploadParts(Text localPath, int sliceSize) try {
    return Upload::digestsOf(OrvelMobile::FileRange::wholeOf(localPath), sliceSize).ofSlices;
} catch (const HostException& failure) {
    Log::warning(failure.message());
    return {};
}

std::optional<std::string> QuvCloud::prepare(Upload& upload, Text bucketName, Text remotePath, Text localPath,
                                             const Parameters& parameterDic) const {
    // The overload with an error code doesn't throw, so a path that can't be examined counts as no
    // file.
    if (std::error_code none; !std::filesystem::is_regular_file(localPath, none))
        return ownReply(ERROR_CODE_FILE_NOT_EXIST, "local file not exist");
    // Any integer passes here; only other text is refused.
    const std::optional<int> insertOnly = parseNumber<int>(parameterOr(parameterDic, "insertOnly", "1"));
    if (!insertOnly) return ownReply(ERROR_CODE_PARAMETER_ERROE, "parameter insertOnly value invalidate");
    const std::optional<std::string> url = objectUrl(bucketName, remotePath);
    if (!url) return illegalPathReply();

    upload.url = *url;
    upload.timeOut = timeOut;
    // Comes after all refusals, so the file is only touched once the parameters and the path are
    // accepted.
    upload.file = OrvelMobile::FileRange::wholeOf(localPath);
    upload.bizAttr = parameterOr(parameterDic, "biz_attr", "");
    upload.insertOnly = *insertOnly;
    // Empty means that nothing was refused and the upload is filled.
    return {};
}

void QuvCloud::UploadFile_WithSign(Text bucketName, Text remotePath, Text localPath, Text sign,
                                   PostHandler callback, const Parameters& parameterDic) const {
    Upload upload{.sign = [&] { return sign; }};
    try {
        // A refusal goes to the log only, and the callback isn't called.
        if (const auto refusal = prepare(upload, bucketName, remotePath, localPath, parameterDic))
            return Log::info(*refusal);
        if (upload.file.length <= SLICE_UPLOAD_FILE_SIZE) return upload.sendWholeLater(std::move(callback));
    } catch (const IOException& failure) {
        return Log::info(fmt::format("SendPostRequestAsync_WithCB catch 3{}", failure.message()));
    }
    // The slices are sent within this call, so the caller waits, and the callback runs before it
    // returns. This stands outside the try: an unreadable slice_size throws to the caller.
    const std::string reply = upload.sendInSlices(sliceSizeOf(parameterDic));
    if (callback) callback(reply);
}

std::string QuvCloud::UploadFile(Text bucketName, Text remotePath, Text localPath,
                                 const Parameters& parameterDic) const {
    // Makes a new signature each time the upload asks for one, so its lifetime counts from that
    // moment and not from the start of a long upload.
    Upload upload{.sign = [&] {
        return Common::Sign::Signature(appId, secretId.value_or(""), secretKey.value_or(""), getExpiredTime(),
                                       bucketName);
    }};
    if (const auto refusal = prepare(upload, bucketName, remotePath, localPath, parameterDic))
        return *refusal;
    // A file of exactly SLICE_UPLOAD_FILE_SIZE still goes in one piece.
    return upload.file.length <= SLICE_UPLOAD_FILE_SIZE ? upload.sendWhole()
                                                        : upload.sendInSlices(sliceSizeOf(parameterDic));
}

} // namespace Nimbrel::QuvApi::Api
