#pragma once

#include "native/File.h"
#include "services/storage/Request.h"

namespace Nimbrel::QuvApi::Api {

// One file on its way into the object store. A file that can't be read is an IOException.
struct Upload {
    std::string url;
    std::function<std::string()> sign; // asked for each request
    int timeOut = 0;
    OrvelMobile::FileRange file;
    std::string bizAttr;
    int insertOnly = 1;

    // In one request.
    std::string sendWhole() const;
    void sendWholeLater(Common::PostHandler callback) const;

    // Gives the last reply, however far it came. One that makes no sense is a FormatException.
    std::string sendInSlices(int sliceSize) const;

    struct Digests {
        std::string ofFile;
        std::string ofSlices; // JSON: where each lies, and the digest's state at its end
    };
    static Digests digestsOf(const OrvelMobile::FileRange& file, int sliceSize);

private:
    Common::Request::FilePart read(std::int64_t offset, std::int64_t most) const;
    Common::Data wholeForm(const Common::Request::FilePart& content) const;
    std::string post(const Common::Data& form,
                     const std::optional<Common::Request::FilePart>& content = {}) const;
};

} // namespace Nimbrel::QuvApi::Api
