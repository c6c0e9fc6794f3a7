/*
 * Gives scripts the functions that take screenshots, capture a camera, save textures and work on
 * image files. Both screenshot functions check their arguments through shotOf and then start a
 * routine on entryPoint(), so the script hears of the picture through its callback. The others
 * finish their work within the call, and those that write a file encode the whole picture first.
 * pictureFunctions lists them all under the names that scripts call.
 */
#include "engine/Engine.h"
#include "engine/rendering/Camera.h"
#include "files/AFileWrapper.h"
#include "gameutil/GameUtil.h"
#include "host/lua/EntryPoint.h"
#include "host/scene/TextureHelpers.h"
#include "native/File.h"
#include "ui/views/CameraCaptureHelper.h"
#include "ui/views/PhotoUtils.h"
#include "ui/views/ScreenShot.h"
#include "util/image/Downscale.h"
#include "util/image/ImageCodec.h"

#include <fmt/format.h>

#include <filesystem>

using namespace LuaInterface;
using namespace OmbraEngine;

namespace GameUtil {

namespace {

ScreenShot shotOf(lua_State* L, std::string_view function, PixelRect area, int limit, int callbackIndex) {
    // The limits are those of the screen at the time of the call, so the same area may be refused
    // after the resolution has changed.
    const Screen& screen = Engine::current().screen;
    if (area.x < 0 || area.y < 0 || area.empty() || area.width > screen.width || area.height > screen.height)
        raiseBare(L, fmt::format("{}: size params must valid number", function));
    if (!lua_isfunction(L, callbackIndex))
        raiseBare(L, fmt::format("{}: #{} param must be function", function, callbackIndex));
    // The callback is held by a registry reference because the routine uses it after this call has
    // returned, when the script's arguments are gone from the stack.
    return {area, limit, argument<LuaRegistryRef>(L, callbackIndex)};
}

bool shootScreen(int left, int top, int width, int height, int limit, lua_State* L) {
    // Five numbers come before the callback, which makes it argument 6.
    ScreenShot shot = shotOf(L, "ScreenShot", {left, top, width, height}, limit, 6);
    entryPoint().StartRoutine(ScreenShot::ofScreen(std::move(shot)));
    // True says that the arguments were accepted and the routine started, not that there is a
    // picture yet.
    return true;
}

bool shootLayers(int left, int top, int width, int height, int limit, int layerMask, lua_State* L) {
    // The layer mask is argument 6 here, which moves the callback to 7.
    ScreenShot shot = shotOf(L, "ScreenShotWithLayerMask", {left, top, width, height}, limit, 7);
    entryPoint().StartRoutine(ScreenShot::ofLayers(std::move(shot), layerMask));
    return true;
}

Ref<Texture2D> CaptureCameraWithAlpha(Checked<Camera> camera) {
    // The wrapper can still exist after the engine has destroyed the camera, so this is tested
    // apart from the argument check.
    if (camera->destroyed()) Wrapping::refuseDestroyed(camera.object);
    return CameraCaptureHelper::CaptureWithAlpha(camera);
}

void SavePicture(lua_State* L) {
    const std::string path(checkText(L, 1));
    const Texture2D* texture = LuaStatic::CheckObj<Texture2D>(L, 2);
    const std::string_view extension = PhotoUtils::extensionOf(path);
    if (extension != ".jpg" && extension != ".png")
        raiseBare(L,
                  fmt::format(
                      R"(SavePicture: #1 param file name extension must be ".jpg" or ".png", received "{}".)",
                      extension));
    // Encoding comes before the folder is made: value() throws if there is no data, and the disk
    // is then untouched.
    const ImageCodec::Bytes data = PhotoUtils::GetPhotoData(extension, texture).value();
    // For "shots/a.png" this is "shots"; a bare "a.png" has no parent and is refused below.
    const std::filesystem::path folder = std::filesystem::path(path).parent_path();
    if (folder.empty()) throw ArgumentException(fmt::format("\"{}\" names no folder", path));
    // A Lua string may contain a zero byte, at which the system's file functions would stop and
    // take a shorter name.
    if (path.find('\0') != path.npos) throw ArgumentException("Illegal characters in path.");
    std::filesystem::create_directories(folder);
    OrvelMobile::replaceFile(path, ImageCodec::textOf(data));
}

// The factor follows from the sizes that it is given, whatever the picture's are.
bool LuaCutImage(Unchecked<int> width, Unchecked<int> height, Unchecked<int> maxSize, lua_State* L) {
    constexpr std::string_view complaint = "LuaCutImage: #6 #7 param must be string";
    const std::string source(testedText(L, 4, complaint)), destination(testedText(L, 5, complaint));
    const int quality = argument<Unchecked<int>>(L, 6);
    // The arguments are read before the try, so only failures of the work itself turn into a
    // warning and false.
    try {
        checkImageSize(width, height);
        const std::string file = OrvelMobile::FileRange::wholeOf(source).read();
        auto [image, hasAlpha] = ImageCodec::decode(ImageCodec::dataOf(file));
        // A width or height of 0 stands for the picture's own. With 0 and 512 for a picture of
        // 1024 by 300, the side is max(1024, 512) = 1024.
        const int side = std::max(width ? width : image.width, height ? height : image.height);
        image = limited(std::move(image), side, maxSize);
        // Quality alone chooses the format: 0 or less gives PNG, 1 or more gives JPEG of that
        // quality. The destination's extension plays no part.
        const ImageCodec::Bytes bytes =
            quality < 1 ? ImageCodec::encodePng(image, hasAlpha) : ImageCodec::encodeJpeg(image, quality);
        OrvelMobile::replaceFile(destination, ImageCodec::textOf(bytes));
        return true;
    } catch (const std::exception& failure) {
        Log::warning(fmt::format("LuaCutImage [{}] Exception: {}", destination, failure.what()));
        return false;
    }
}

Ref<Texture2D> GenAlphaTexFromJPG(lua_State* L) {
    const auto bytesAt = [L](int index) {
        return lua_isuserdata(L, index) ? boundArgument<ByteArray>(L, index).bytes : nullptr;
    };
    // Both locals hold on to the bytes while the helper works with the bare pointers. An argument
    // that is no userdata, such as nil, arrives there as null.
    const auto jpeg = bytesAt(1), alpha = bytesAt(2);
    return KZOmbraHelper::GenAlphaTexFromJPG(jpeg.get(), alpha.get());
}

int gifConvertPng(lua_State* L) { return AFileWrapper::gifConvertPng(std::string(textAt(L, 1))); }

} // namespace

Family pictureFunctions() {
    static constexpr Function all[]{
        entry<&shootScreen>("ScreenShot"),
        entry<&shootLayers>("ScreenShotWithLayerMask"),
        entry<&CaptureCameraWithAlpha>("CaptureCameraWithAlpha"),
        entry<&SavePicture>("SavePicture"),
        entry<&LuaCutImage>("LuaCutImage"),
        entry<&GenAlphaTexFromJPG>("GenAlphaTexFromJPG"),
        entry<&gifConvertPng>("gifConvertPng"),
    };
    return all;
}

} // namespace GameUtil
