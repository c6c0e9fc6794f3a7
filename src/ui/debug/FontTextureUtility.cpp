/*
 * Has the font paint its texture, lays the picture over black and writes it as a PNG under a name
 * made of the font, the local time and a running number. The overload without a directory only
 * fills in the default one.
 */
#include "ui/debug/FontTextureUtility.h"

#include "engine/graphics/Material.h"
#include "engine/text/Font.h"
#include "host/StartConfig.h"
#include "native/File.h"
#include "util/image/ImageCodec.h"

#include <fmt/chrono.h>

#include <filesystem>

using namespace OmbraEngine;

std::string FontTextureUtility::fontInfoDir() {
    return (std::filesystem::path(EntryPointParam::AssetsPath) / "font_char_info").string();
}

void FontTextureUtility::SaveFontTexture(Font& font, std::string_view suffix) {
    SaveFontTexture(font, fontInfoDir() + "/font_texture", suffix);
}

void FontTextureUtility::SaveFontTexture(Font& font, const std::string& directory, std::string_view suffix) {
    // Counts through all calls while the program runs, so two saves within one second get
    // different names.
    static unsigned unique_id = 0;
    font.paintTexture();
    const Ref<Texture> texture = font.material()->mainTexture();
    ColorImage picture = texture->image();
    for (Color32& pixel : picture.pixels) { // over black: most viewers lay white letters over white
        // White at alpha 128 becomes a grey of 128. The alpha is read here, so it may be made 255
        // only afterwards.
        for (std::uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) *part = std::uint8_t(*part * pixel.a / 255);
        pixel.a = 255;
    }
    const ImageCodec::Bytes png = ImageCodec::encodePng(picture);
    const std::tm now = fmt::localtime(std::time(nullptr));
    std::string name =
        fmt::format("{0}_{1}_{2}_{3}_{4}_{5}_{6}_{7}_{8}{9}.png", font.name().value_or(""),
                    font.GetInstanceID(), now.tm_year + 1900, now.tm_mon + 1, now.tm_mday, now.tm_hour,
                    now.tm_min, now.tm_sec, unique_id++, suffix.empty() ? "" : fmt::format("_{}", suffix));
    std::ranges::replace(name, '/', '_'); // a font's name leads to no other folder
    std::filesystem::create_directories(directory);
    OrvelMobile::replaceFile(directory + "/" + name, ImageCodec::textOf(png));
}
