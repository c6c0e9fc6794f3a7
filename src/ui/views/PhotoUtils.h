#pragma once

#include "engine/graphics/Texture2D.h"
#include "util/image/ImageCodec.h"

// Textures as picture files, and the player's gallery: the folder "pictures" of the application's own folder.
struct PhotoUtils {
    static TypeInfo Type;

    // Only the last part of the name counts. No picture is replaced: the second "a.png" is "a-2.png".
    static void SavePhotoToGallery(std::string_view fileName, const OmbraEngine::Texture2D* texture,
                                   std::optional<std::string_view> unusedErrorMessage);

    // For ".jpg" and ".png", just so. Any other gives nothing, and an error in the log.
    static std::optional<ImageCodec::Bytes> GetPhotoData(std::string_view extension,
                                                         const OmbraEngine::Texture2D* texture);

    static std::string_view extensionOf(std::string_view path); // with its dot
};
