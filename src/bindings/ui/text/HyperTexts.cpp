/*
 * Makes the tables for texts with links and for texts that flow around images. Most entries bind a
 * member directly, but AddImageInfo is written against the Lua stack, because scripts describe an
 * image with a plain table. addImageInfo turns that table into an ImageInfo and hands it to the
 * page, and typesettingImageInfo exposes the same type to scripts.
 */
#include "bindings/ui/NilRecord.h"
#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "host/lua/Class.h"
#include "ui/graphics/RawImage.h"
#include "ui/text/HyperText.h"
#include "ui/text/TextTypesetting.h"

using namespace LuaInterface;
using OmbraEngine::UI::HyperText;
using OmbraEngineEx::TextTypesetting;

namespace Bindings {

ClassTable hyperText() {
    using H = HyperText;
    // OnPointerUp and OnPointerClick are bound through withoutRecord, while OnPointerDown is bound
    // as it is, so the three do not treat their argument through the same path.
    return Class<H>()
        .property<&H::hyperText, &H::setHyperText>("hyperText")
        .field<&H::activeLinkColorCode>("activeLinkColorCode")
        .field<&H::activeImageColor>("activeImageColor")
        .field<&H::passNonLinkClick>("passNonLinkClick")
        .property<&H::onClick, &H::setOnClick>("onClick")
        .staticField<&H::ImageYOffsetRatio>("ImageYOffsetRatio")
        .staticField<&H::ImageYOffsetFixed>("ImageYOffsetFixed")
        .function<&H::SetResourceLoader>("SetResourceLoader")
        .method<&H::OnPointerDown>("OnPointerDown")
        .method<withoutRecord<&H::OnPointerUp>>("OnPointerUp")
        .method<withoutRecord<&H::OnPointerClick>>("OnPointerClick")
        .function<&H::SetRectTemplate>("SetRectTemplate");
}

// Its keys are read without a check: what is missing is nil, false or 0.
static int addImageInfo(lua_State* L) {
    const Ref page = LuaStatic::CheckObj<TextTypesetting>(L, 1);
    // Anything but a table raises a Lua error here, before an ImageInfo is made or the page is
    // changed.
    luaL_checktype(L, 2, LUA_TTABLE);
    const auto push = [L](const char* key) {
        // Cutting the stack back to the two arguments drops the value of the previous key and any
        // extra arguments. The new value therefore lands at index 3 each time, which is why 3 can
        // be returned, and the stack does not grow with the number of keys.
        lua_settop(L, 2);
        lua_getfield(L, 2, key);
        return 3;
    };
    const auto number = [&](const char* key) { return LuaValue<Unchecked<float>>::read(L, push(key)); };
    const auto integer = [&](const char* key) { return LuaValue<Unchecked<int>>::read(L, push(key)); };

    const auto info = make<TextTypesetting::ImageInfo>();
    // lua_isstring also accepts a number, which is then read as text. For any other value
    // imagePath keeps what the new ImageInfo started with. Index -1 is the slot that push has just
    // filled.
    if (lua_isstring(L, push("path"))) info->imagePath = LuaValue<std::string>::read(L, -1);
    // Lua counts everything except nil and false as true, so attach_left = 0 sets the flag.
    info->attachLeft = lua_toboolean(L, push("attach_left"));
    info->verticalGridStart = integer("start_grid");
    info->verticalGridEnd = integer("end_grid");
    info->width = number("width");
    // Braces evaluate from left to right, and each number is copied out before the next push
    // discards it from the stack. The order is left, down, right, up, so an offset_down of 4 alone
    // gives 0, 4, 0, 0.
    info->edgeOffset = {number("offset_left"), number("offset_down"), number("offset_right"),
                        number("offset_up")};
    page->AddImageInfo(info);
    return 0;
}

ClassTable textTypesetting() {
    using T = TextTypesetting;
    // AddImageInfo is bound raw because the C++ method takes an ImageInfo and the script gives a
    // table. Properties such as RemainingText and WrapCharCount have no setter, so scripts can
    // just read them.
    return Class<T>()
        .property<&T::canvas>("canvas")
        .field<&T::color>("color")
        .property<&T::rectTransform>("rectTransform")
        .property<&T::text, &T::setText>("text")
        .property<&T::RemainingText>("RemainingText")
        .property<&T::WrapCharCount>("WrapCharCount")
        .property<&T::ImageInfoList>("ImageInfoList")
        .property<&T::pixelsPerUnit>("pixelsPerUnit")
        .method<&T::ClearImageInfo>("ClearImageInfo")
        .raw<addImageInfo>("AddImageInfo");
}

ClassTable typesettingImageInfo() {
    using I = TextTypesetting::ImageInfo;
    // rawImage and rectTransform are read-only, while the fields that addImageInfo fills stay
    // writable. Their names differ from the table keys: start_grid there is verticalGridStart
    // here, and attach_left is attachLeft.
    return Class<I>()
        .reflectOnly()
        .readOnlyField<&I::rawImage>("rawImage")
        .readOnlyField<&I::rectTransform>("rectTransform")
        .field<&I::imagePath>("imagePath")
        .field<&I::verticalGridStart>("verticalGridStart")
        .field<&I::verticalGridEnd>("verticalGridEnd")
        .field<&I::attachLeft>("attachLeft")
        .field<&I::width>("width")
        .field<&I::edgeOffset>("edgeOffset");
}

} // namespace Bindings
