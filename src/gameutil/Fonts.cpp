/*
 * Lets scripts have characters drawn into a font's texture, ask the texture's size, watch it for
 * changes and save it. The functions take the font as their first argument, except PreloadHUDFont,
 * which takes a text, and pass the work on to the font itself, TextGeneratorEx, HUDText2 or
 * FontTextureUtility. fontFunctions pairs them with the names under which scripts call them.
 */
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "gameutil/GameUtil.h"
#include "ui/debug/FontTextureUtility.h"
#include "ui/hud/HUDText2.h"
#include "ui/text/TextGeneratorEx.h"
#include "util/Utf8.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using OmbraEngineEx::TextGeneratorEx;

namespace GameUtil {

namespace {

void FontRequestCharactersInTexture(lua_State* L) {
    Font* font = LuaStatic::CheckObj<Font>(L, 1);
    const int size = LuaValue<int>::read(L, 3), style = LuaValue<int>::read(L, 4);
    if (font->destroyed()) Wrapping::refuseDestroyed(*font);
    // A second argument that is neither string nor number is passed over in silence, though a
    // destroyed font is refused even then.
    if (lua_isstring(L, 2)) font->request(utf8::toUtf16(textAt(L, 2)), size, FontStyle(style));
}

void GetFontTextureSize(Checked<Font> font, Out<int>& width, Out<int>& height) {
    const Ref<Texture> texture = font->material()->mainTexture();
    width.value = texture->width();
    height.value = texture->height();
}

void AddNotifyFontTextureChangeFont(lua_State* L) {
    TextGeneratorEx::AddNotifyFontTextureChangeFont(boundArgument<Font>(L));
}

bool IsFontTextureChanged(lua_State* L) {
    return TextGeneratorEx::IsFontTextureChanged(boundArgument<Font>(L));
}

void PreloadHUDFont(lua_State* L) {
    HUDText2::CreateFont(testedText(L, 1, "PreloadHUDFont: param 1 must be string"));
}

void SaveFontTexture(Checked<Font> font, lua_State* L) {
    if (font->destroyed()) Wrapping::refuseDestroyed(font.object);
    FontTextureUtility::SaveFontTexture(font, luaL_optstring(L, 2, ""));
}

} // namespace

Family fontFunctions() {
    static constexpr Function all[]{
        entry<&FontRequestCharactersInTexture>("FontRequestCharactersInTexture"),
        entry<&GetFontTextureSize>("GetFontTextureSize"),
        entry<&AddNotifyFontTextureChangeFont>("AddNotifyFontTextureChangeFont"),
        entry<&IsFontTextureChanged>("IsFontTextureChanged"),
        entry<&PreloadHUDFont>("PreloadHUDFont"),
        entry<&SaveFontTexture>("SaveFontTexture"),
    };
    // The result is a span over the array, which must be static to outlive this call.
    return all;
}

} // namespace GameUtil
