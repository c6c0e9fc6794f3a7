/*
 * Encodes a texture as the extension of a file name asks, and writes it to the gallery under a
 * name not yet taken. The disk is touched only once there are bytes to write and the name is
 * accepted.
 */
#include "ui/views/PhotoUtils.h"

#include "engine/Engine.h"
#include "engine/graphics/ImageConversion.h"
#include "native/File.h"

#include <fmt/format.h>

#include <filesystem>

using namespace OmbraEngine;

constinit TypeInfo PhotoUtils::Type{describeStatic("PhotoUtils")};

static std::string_view lastPartOf(std::string_view path) {
    // Without a separator the search gives npos, and npos + 1 wraps to 0, which keeps the whole
    // text.
    return path.substr(path.find_last_of("/\\") + 1);
}

std::string_view PhotoUtils::extensionOf(std::string_view path) {
    const std::string_view name = lastPartOf(path);
    // Only the last dot counts: "a.b.png" gives ".png". A name without one gives an empty
    // extension.
    return name.substr(std::min(name.rfind('.'), name.size()));
}

std::optional<ImageCodec::Bytes> PhotoUtils::GetPhotoData(std::string_view extension,
                                                          const Texture2D* texture) {
    // Checked before the texture, so a wrong extension is logged even when the texture is null.
    if (extension != ".jpg" && extension != ".png") {
        Log::error(fmt::format("photo format must be png or jpg, now received {0}", extension));
        return std::nullopt;
    }
    if (isNull(texture)) throw ArgumentNullException("texture");
    return extension == ".jpg" ? ImageConversion::EncodeToJPG(*texture)
                               : ImageConversion::EncodeToPNG(*texture);
}

void PhotoUtils::SavePhotoToGallery(std::string_view fileName, const Texture2D* texture,
                                    std::optional<std::string_view>) {
    namespace fs = std::filesystem;
    const std::string_view name = lastPartOf(fileName), extension = extensionOf(name);
    const auto data = GetPhotoData(extension, texture);
    if (!data) return;
    if (name.find('\0') != name.npos) throw ArgumentException("Illegal characters in path.");

    const fs::path gallery = fs::path(Engine::current().application.persistentDataPath) / "pictures";
    fs::create_directories(gallery);
    fs::path file = gallery / name;
    // Asks about the entry itself and doesn't follow links, so a link to nothing also counts as
    // taken. With "a.png" and "a-2.png" there, the loop ends at "a-3.png".
    for (int number = 2; fs::exists(fs::symlink_status(file)); ++number)
        file = gallery /
               fmt::format("{}-{}{}", name.substr(0, name.size() - extension.size()), number, extension);
    OrvelMobile::replaceFile(file.string(), ImageCodec::textOf(*data));
}
