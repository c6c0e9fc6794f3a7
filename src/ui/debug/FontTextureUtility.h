#pragma once

#include <string>

namespace OmbraEngine {
class Font;
}

// Writes the texture of a font to a PNG file, for a look at it. The name tells the font, the time, and which
// of these files it is.
struct FontTextureUtility {
    static std::string fontInfoDir(); // in the assets folder

    static void SaveFontTexture(OmbraEngine::Font& font,
                                std::string_view suffix = {}); // into "font_texture" there
    static void SaveFontTexture(OmbraEngine::Font& font, const std::string& directory,
                                std::string_view suffix);
};
