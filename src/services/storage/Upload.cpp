#include "services/storage/Upload.h"

#include "engine/Log.h"
#include "services/storage/QuvSha1Pure.h"

#include <filesystem>
#include <nlohmann/json.hpp>

namespace Nimbrel::QuvApi::Api {

using Common::Data;
using Common::Request::FilePart;

namespace {

// Replies are read as plain JSON, since the ordered kind overflows the stack on one that is deeply nested. No
// error quotes them: they may repeat a signature.
using Reply = nlohmann::json;

const Reply& requiredMember(const Reply& object, const std::string& name,
                            bool (Reply::*isRight)() const noexcept) {
    if (const auto found = object.find(name); found != object.end() && (*found.*isRight)()) return *found;
    throw FormatException("the object store's reply has no proper \"" + name + '"');
}

Reply parseReply(const std::string& text) {
    constexpr std::size_t longest = 1 << 20; // parsed, a text can take sixty times its size
    if (text.size() <= longest)
        if (Reply reply = Reply::parse(text, nullptr, false); !reply.is_discarded()) return reply;
    throw FormatException("the object store's reply is no JSON");
}

bool isRefusal(const Reply& reply) { return requiredMember(reply, "code", &Reply::is_number_integer) != 0; }

std::string noReply(std::string_view complaint) {
    OmbraEngine::Log::info(complaint);
    return {};
}

} // namespace

FilePart Upload::read(std::int64_t offset, std::int64_t most) const {
    return {std::filesystem::path(file.file->path()).filename(),
            file.read(offset, std::min(most, file.length - offset))};
}

std::string Upload::post(const Data& form, const std::optional<FilePart>& content) const {
    return Common::Request::SendRequest(url, form, Common::HttpMethod::Post, {{"Authorization", sign()}},
                                        timeOut, content);
}

// ---- In one request

Data Upload::wholeForm(const FilePart& content) const {
    Util::QuvSha1Pure digest;
    digest.HashCore(content.bytes);
    return {{"op", "upload"}, {"sha", digest.FinalHex()}, {"biz_attr", bizAttr}, {"insertOnly", insertOnly}};
}

std::string Upload::sendWhole() const {
    const std::optional content = read(0, file.length);
    return post(wholeForm(*content), content);
}

void Upload::sendWholeLater(Common::PostHandler callback) const {
    const std::optional content = read(0, file.length);
    Common::Request::SendPostRequestAsync_WithCB(url, wholeForm(*content), {{"Authorization", sign()}},
                                                 content, std::move(callback));
}

// ---- In slices

Upload::Digests Upload::digestsOf(const OrvelMobile::FileRange& file, int sliceSize) {
    if (sliceSize <= 0) throw ArgumentOutOfRangeException("sliceSize");
    Util::QuvSha1Pure digest;
    Data slices = Data::array();
    for (std::int64_t offset = 0; offset < file.length; offset += sliceSize) {
        const std::int64_t length = std::min<std::int64_t>(sliceSize, file.length - offset);
        digest.HashCore({file.file, file.offset + offset, length});
        const bool isLast = offset + length == file.length;
        slices.push_back({{"offset", offset},
                          {"datalen", length},
                          {"datasha", isLast ? digest.FinalHex() : digest.GetDigest()}});
    }
    return {digest.FinalHex(), slices.dump()};
}

std::string Upload::sendInSlices(int sliceSize) const {
    const auto [sha, parts] = digestsOf(file, sliceSize);
    std::string reply = post({{"op", "upload_slice_init"},
                              {"filesize", file.length},
                              {"sha", sha},
                              {"biz_attr", bizAttr},
                              {"slice_size", sliceSize},
                              {"insertOnly", insertOnly},
                              {"uploadparts", parts}});
    if (reply.empty()) return noReply("SliceUploadInit_WithSign result is nil");
    const Reply begun = parseReply(reply);
    if (isRefusal(begun)) return reply;
    const Reply& data = requiredMember(begun, "data", &Reply::is_object);
    if (data.contains("access_url")) return reply; // the service has the file already
    const std::string session = requiredMember(data, "session", &Reply::is_string);
    const std::int64_t step = requiredMember(data, "slice_size", &Reply::is_number_integer);
    if (step <= 0) throw FormatException("the object store's reply has no proper \"slice_size\"");

    constexpr int mostRefusals = 3;
    for (std::int64_t offset = 0, refusals = 0; offset < file.length;) {
        const std::optional slice = read(offset, step);
        reply = post({{"op", "upload_slice_data"}, {"session", session}, {"offset", offset}, {"sha", sha}},
                     slice);
        if (reply.empty()) return noReply("SliceUploadFile_WithSign SliceUploadData result is nil");
        if (!isRefusal(parseReply(reply)))
            offset += std::ssize(slice->bytes);
        else if (++refusals > mostRefusals)
            return reply;
    }
    return post(
        {{"op", "upload_slice_finish"}, {"session", session}, {"fileSize", file.length}, {"sha", sha}});
}

} // namespace Nimbrel::QuvApi::Api
