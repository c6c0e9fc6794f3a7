/*
 * Exercises textures, render targets, sprites and the cursor, mostly by running Lua against the
 * bindings and partly by calling the engine directly. The fixture's constructor defines Lua
 * helpers that build textures and turn their pixels into hex text, which the rows then compare as
 * strings. Lua globals live on from one run or row to the next within a test, so the rows are
 * steps of a sequence: a texture made in one is changed and read in later ones, and reordering
 * them changes the results. Other tests go straight to the deferred clears of a surface, the pool
 * of temporary targets and the loading of assets from a bundle.
 */
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/util/math/module.h"
#include "engine/graphics/Cursor.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Sprite.h"
#include "tests/support/Bundle.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"
#include "util/image/ImageCodec.h"

using namespace OmbraEngine;

namespace {

// One byte per channel, both opaque; in the hex text of the scripts they read ff0000ff and
// 0000ffff.
constexpr Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255};

class TexturesTest
    : public LuaTest<Bindings::engineModule, Bindings::engineGraphicsModule, Bindings::utilMathModule> {
protected:
    // new falls back to RGBA32 when no format is given. hex adds .5 because %02x drops the
    // fraction, so a channel of 0.5 becomes 128 and prints as 80. pixels halves both sides once
    // per level but never goes below 1, as mip levels do: level 1 of a 2 x 1 texture is read as 1
    // x 1.
    TexturesTest() {
        EXPECT_EQ(run(R"(
            function new(width, height, mipmap, format)
                return Texture2D.Texture2D(width, height, format or TextureFormat.RGBA32, mipmap)
            end
            function hex(c) return ('%02x%02x%02x%02x'):format(c.r * 255 + .5, c.g * 255 + .5, c.b * 255 + .5, c.a * 255 + .5) end
            function pixels(t, level)
                local size, list = 2 ^ (level or 0), {}
                for i, c in ipairs(t:GetPixels(0, 0, math.max(1, t.width / size), math.max(1, t.height / size), level or 0)) do
                    list[i] = hex(c)
                end
                return table.concat(list, ' ')
            end
            function redAndBlue(mipmap)
                local t = new(2, 1, mipmap)
                t:SetPixels(0, 0, 2, 1, {Color.red, Color.blue}, 0)
                return t
            end
        )"),
                  "");
    }
};

TEST_F(TexturesTest, WhatIsSetReadsBack) {
    EXPECT_EQ(run(eachPair(Texture::Type, "new(4, 4)")), "");
    EXPECT_EQ(run(eachPair(Cursor::Type, "Cursor")), "");
    // active needs a second target as its value, hence the 1 x 1 one. The descriptor is skipped
    // here; RenderTexturesAreCreatedAndDescribed checks that assigning it carries the single
    // settings over.
    EXPECT_EQ(run(eachPair(RenderTexture::Type, "RenderTexture.RenderTexture(4, 4, 0)",
                           {.values = "active = RenderTexture.RenderTexture(1, 1, 0)",
                            .linked = "dimension isCubemap isVolume",
                            .skipped = "descriptor"})),
              "");
    // The expand_ form takes the hotspot as two numbers, 4 and 3, instead of a vector. The checks
    // after it read the lock, the image and the hotspot from the engine's side, so the values must
    // have passed through the binding and not just been remembered in Lua.
    EXPECT_EQ(run("Cursor.lockState = CursorLockMode.Locked Cursor.expand_SetCursor(new(8, 8), 4, 3, 1)"),
              "");
    EXPECT_TRUE(engine.screen.lockCursor());
    EXPECT_TRUE(enginePart<Cursor>().image->width() == 8 && enginePart<Cursor>().hotspot.y == 3);
}

// Level counts follow from halving the longer side down to 1: 128 gives 8 levels, 5 gives 3 (5, 2,
// 1), and without mipmaps there is 1. A level set by hand survives a plain Apply; Apply(true)
// rebuilds it from level 0, where red and blue average to 127.5 per channel and round up to 80 in
// hex.
TEST_F(TexturesTest, HoldPixelsInLevels) {
    // Pixels outside the texture are dropped on writing, not wrapped. Channels are clamped to 0..1
    // and NaN becomes 0, so 9, -9, 0.5, 0/0 is stored as ff008000, and the instantiated copy keeps
    // its own pixels. Alpha8 stores just the alpha and reads back white; RGB24 reads back opaque.
    // An empty texture gives a clear pixel, and Resize to 4 x 2 brings its mipmaps back as 3
    // levels, while ResizeEx to another format ends with 1.
    check({
        {"return new(128, 128, true).mipmapCount, new(5, 1, true).mipmapCount, new(128, 128).mipmapCount",
         "8, 3, 1"},
        {"t = redAndBlue(true) t:SetPixels(0, 0, 1, 1, {Color.green}, 1) t:Apply() return pixels(t, 1)",
         "00ff00ff"},
        {"t:Apply(true) return pixels(t), pixels(t, 1)", "ff0000ff 0000ffff, 800080ff"},
        {"t:SetPixel(2, 0, Color.green) t:SetPixel(0, -1, Color.green) return pixels(t)",
         "ff0000ff 0000ffff"},
        {"local copy = t.Instantiate(t) t:expand_SetPixel(0, 0, 9, -9, 0.5, 0/0) return pixels(t), "
         "pixels(copy)",
         "ff008000 0000ffff, ff0000ff 0000ffff"},
        {"local a, rgb = new(1, 1, false, TextureFormat.Alpha8), new(1, 1, false, TextureFormat.RGB24) "
         "a:expand_SetPixel(0, 0, 0, 0, 0, 0.2) return pixels(a), pixels(rgb)",
         "ffffff33, 000000ff"},
        {"t = new(0, 0, true) return hex(t:GetPixel(1, 1)), t:Resize(4, 2), t.mipmapCount",
         "00000000, true, 3"},
        {"return t:ResizeEx(1, 2, TextureFormat.RGB24), t.mipmapCount, pixels(t)",
         "true, 1, 000000ff 000000ff"},
        {"local w = Texture2D.whiteTexture w.DestroyImmediate(w) return "
         "hex(Texture2D.whiteTexture:GetPixel(0, 0))",
         "ffffffff"},
    });
}

TEST_F(TexturesTest, AreSampledByTheirWrapMode) {
    // x runs from -2 to 3 over a texture two pixels wide, and y is 7 over a height of 1, so both
    // axes have to be wrapped. along leaves its mode set on t, which means the last row of the
    // test samples in Mirror mode.
    run(R"(t = redAndBlue()
        function along(mode)
            t.wrapMode = TextureWrapMode[mode]
            local reds = ''
            for x = -2, 3 do reds = reds .. t:GetPixel(x, 7).r end
            return reds, t:GetPixelBilinear(0, 0).r, t:GetPixelBilinear(0.375, 0).r
        end)");
    // Mirror repeats the edge pixel: -1 maps to 0 and -2 to 1, hence 011001. Texel centres lie at
    // half pixels, so u = 0 falls between the edge pixel and its neighbour outside: blue under
    // Repeat (0.5), red again under Clamp and Mirror (1). At u = 0.375 the position is 0.375 * 2 -
    // 0.5 = 0.25, three quarters red. NaN, infinity and the limits of int must still land on a
    // texel, which shows in the alpha of 1.
    check({
        {"return along('Repeat')", "101010, 0.5, 0.75"},
        {"return along('Clamp')", "111000, 1, 0.75"},
        {"return along('Mirror')", "011001, 1, 0.75"},
        {"return t:GetPixelBilinear(0/0, 1/0).a, t:GetPixel(-2^31, 2^31 - 1).a", "1, 1"},
    });
}

TEST_F(TexturesTest, RefuseBadInputBeforeAnythingChanges) {
    run("t = redAndBlue(true) rt = RenderTexture.RenderTexture(4, 4, 0)");
    // Widths of 2^31 - 1 at x = 1 make a bounds test of the form x + width overflow an int, so the
    // range has to be compared another way. The row that returns pixels, mipmapCount and rt.width
    // comes after the refused calls and proves that none of them changed anything. Apply(false,
    // true) then gives up the readable pixels: the size is still known, but reading, applying,
    // encoding and packing the texture fail from there on, so these rows have to stay last.
    check({
        {"new(-1, 4)", "-1 x 4", error},
        {"t:ResizeEx(4, 16385, TextureFormat.Alpha8)", "4 x 16385", error},
        {"rt.width = 2^31 - 1", "2147483647 x 4", error},
        {"RenderTexture.GetTemporary_7(1, -2)", "1 x -2", error},
        {"t:GetPixels(1, 0, 2, 1, 0)", "2 x 1 at (1, 0)", error},
        {"t:GetPixels(1, 0, 2^31 - 1, 1, 0)", "2147483647 x 1 at (1, 0)", error},
        {"t:GetPixels(1, 0, -1, 1, 0)", "-1 x 1 at (1, 0)", error},
        {"t:GetPixels(0, 0, 1, 1, 2)", "no level 2", error},
        {"t:SetPixels(0, 0, 2, 1, {Color.green, Color.green}, 1)", "level of 1 x 1", error},
        {"t:SetPixels(0, 0, 2, 1, {Color.green}, 0)", "1 colours are too few", error},
        {"t:PackTextures({t}, -1, 64)", "not -1", error},
        {"t:PackTextures({t}, 0, 99999)", "not 99999", error},
        {"return pixels(t), t.mipmapCount, rt.width", "ff0000ff 0000ffff, 2, 4"},
        {"t:Apply(false, true) return t.width", "2"},
        {"t:GetPixel(0, 0)", "no longer readable", error},
        {"t:Apply()", "no longer readable", error},
        {"ImageConversion.EncodeToPNG(t)", "no longer readable", error},
        {"new(1, 1):PackTextures({t}, 0, 64)", "no longer readable", error},
    });
}

TEST_F(TexturesTest, ArePackedIntoAnAtlas) {
    // t is both a source and the destination, so its two pixels must be read before the atlas
    // replaces them. The 4 x 4 white texture and the 2 x 1 one fill an atlas of 8 x 4; t lands at
    // x = 4, giving 4/8, 0, 2/8, 1/4, and its blue pixel moves to (5, 0). The nil entry keeps its
    // place with an empty rect, so the results line up with the input list.
    check({{"local t = redAndBlue() local places = t:PackTextures({Texture2D.whiteTexture, nil, t}, 0, 64) "
            "return t.width, t.height, places[2], places[3], hex(t:GetPixel(5, 0)), hex(t:GetPixel(3, 3))",
            "8, 4, Rect(0, 0, 0, 0), Rect(0.5, 0, 0.25, 0.25), 0000ffff, ffffffff"}});
}

TEST_F(TexturesTest, GoToImageFilesAndBack) {
    // Loading takes over the size of the picture and rebuilds the mipmaps, so the 0 x 0 texture
    // becomes 2 x 1 with a mixed level 1. Data that can't be decoded, nil included, returns false
    // and leaves the pixels alone. The third argument of LoadImageEx makes the texture unreadable;
    // a later LoadImage makes it readable again. A JPEG has no alpha, so the format turns into
    // RGB24.
    check({
        {"t = new(0, 0, true) png = ImageConversion.EncodeToPNG(redAndBlue()) "
         "return ImageConversion.LoadImage(t, png), pixels(t), pixels(t, 1)",
         "true, ff0000ff 0000ffff, 800080ff"},
        {"return ImageConversion.LoadImage(t, 'GIF89a'), ImageConversion.LoadImage(t, nil), pixels(t)",
         "false, false, ff0000ff 0000ffff"},
        {"ImageConversion.LoadImageEx(t, png, true) t:GetPixel(0, 0)", "no longer readable", error},
        {"ImageConversion.LoadImage(t, ImageConversion.EncodeToJPG(Texture2D.whiteTexture)) "
         "return t.width, t.format == TextureFormat.RGB24, hex(t:GetPixel(0, 0))",
         "4, true, ffffffff"},
        {"ImageConversion.EncodeToPNG(nil)", "NullReferenceException", error},
    });
    // Unknown image data raises no Lua error; besides the false result, this log entry is the
    // trace it leaves.
    EXPECT_TRUE(logged("the image was not loaded: the data is neither a PNG nor a JPEG"));
}

TEST_F(TexturesTest, ReadTheActiveTargetOrElseTheScreen) {
    const Ref<RenderTexture> target = make<RenderTexture>(4, 1, 0);
    give("target", target.get());
    ColorImage pair(2, 1);
    pair.pixels = {red, blue};
    // Stretching two pixels over four gives red, red, blue, blue, so a read from x = 1 that is two
    // pixels wide crosses the border. The screen is cleared with an alpha of 9 to tell its pixels
    // from those of the target and to show whether alpha is copied.
    Graphics::Blit(make<Texture2D>(pair).get(), target.get());
    Graphics::current().screen().clear({0, 255, 0, 9});
    // Reads are clipped to the source and to the destination, and what falls outside leaves the
    // old pixels: from x = 3 a width of 1e30 yields the one pixel that exists, and a NaN origin
    // changes nothing. Destroying the active target resets RenderTexture.active to nil, and reads
    // then come from the 1280 x 720 screen, whose last pixel is (1279, 719). An RGB24 destination
    // drops the alpha of 9 and reads ff.
    check({
        {"t = new(3, 1) RenderTexture.active = target t:ReadPixels(rect(1, 0, 2, 1), 1, 0) return pixels(t)",
         "00000000 ff0000ff 0000ffff"},
        {"t:expand_ReadPixels(3, 0, 1e30, 1e30, 0, 0) t:expand_ReadPixels(0/0, -1/0, 1, 1, 2^31 - 1, 0) "
         "return pixels(t)",
         "0000ffff ff0000ff 0000ffff"},
        {"target.DestroyImmediate(target) t:expand_ReadPixels(1279, 719, 3, 1, 0, 0) return "
         "RenderTexture.active, pixels(t)",
         "nil, 00ff0009 ff0000ff 0000ffff"},
        {"t = new(1, 1, false, TextureFormat.RGB24) t:expand_ReadPixels(0, 0, 1, 1, 0, 0) return pixels(t)",
         "00ff00ff"},
    });
}

TEST_F(TexturesTest, AClearIsOnlyNotedUntilSomebodyWrites) {
    // At four bytes a pixel the huge target would take 1 GiB if its clear were carried out. The
    // blit must hand the plain colour on without filling the pixels, which plainColor on the small
    // target confirms before image() asks for real ones.
    const auto huge = make<RenderTexture>(16384, 16384, 0), small = make<RenderTexture>(2, 1, 0);
    huge->surface().clear(red);
    Graphics::Blit(huge.get(), small.get());
    EXPECT_EQ(small->surface().plainColor(), red);
    EXPECT_EQ(small->image().pixels, (std::vector{red, red}));
    // The rect starts above the surface and reaches past it; clipped to 2 x 1 it covers just the
    // second pixel. Blitting a texture onto itself has to leave it as it was. A null destination
    // is the screen, where each of the two pixels spans 640 columns, so the border lies between
    // 639 and 640.
    small->surface().clear(blue, {1, -5, 9, 9});
    Graphics::Blit(small.get(), small.get());
    Graphics::Blit(small.get(), nullptr);
    const ColorImage& screen = Graphics::current().screen().read();
    EXPECT_TRUE(screen.at(639, 0) == red && screen.at(640, 719) == blue);
    small->surface().clear(red);
    EXPECT_EQ(small->image().pixels, (std::vector{red, red}));
    // Even rounds clear the left pixel red, odd ones the right pixel blue. The clears must be
    // applied in order however many have piled up, so the last of each side decides.
    for (int i = 0; i < 40; ++i) small->surface().clear(i % 2 ? blue : red, {i % 2, 0, 1, 1});
    EXPECT_EQ(small->image().pixels, (std::vector{red, blue}));
    // Release gives up the contents, and the next image() starts from default pixels instead of
    // the old red and blue.
    small->Release();
    EXPECT_EQ(small->image().pixels, std::vector<Color32>(2));
}

TEST_F(TexturesTest, ClearsOfPartsAreNotedToo) {
    Surface surface;
    surface.resize(64, 2);
    // Red covers x 0 to 7 in both rows and blue x 4 to 11 in row 1, overlapping in (4..7, 1),
    // where the later clear wins. A region has a plain colour if one colour fills it: the first
    // four columns are red, those from 12 on are still at the default, but a width of 5 takes in
    // the blue pixel (4, 1) and yields no value.
    surface.clear(red, {0, 0, 8, 2});
    surface.clear(blue, {4, 1, 8, 1});
    EXPECT_EQ(surface.plainColor({0, 0, 4, 2}), red);
    EXPECT_EQ(surface.plainColor({12, 0, 4, 2}), Color32{});
    EXPECT_FALSE(surface.plainColor({0, 0, 5, 2}) || surface.plainColor());
    EXPECT_TRUE(surface.read().at(4, 0) == red && surface.read().at(4, 1) == blue);

    // Writing directly ends the plain state of the region, since one pixel now differs.
    surface.write().at(0, 0) = blue;
    EXPECT_FALSE(surface.plainColor({0, 0, 4, 2}));
    for (int x = 1; x < 64; ++x) surface.clear(blue, {x, 0, 1, 1}); // more than it keeps
    // Row 0 is blue throughout, its first pixel by the direct write and the other 63 by clears;
    // row 1 keeps the 8 blue pixels from before. Earlier notes must therefore be carried out
    // before newer ones take their place.
    EXPECT_EQ(std::ranges::count(surface.read().pixels, blue), 64 + 8);
}

TEST_F(TexturesTest, RenderTexturesAreCreatedAndDescribed) {
    // The one rt goes through all its states here. Without a width it can't be created; changing
    // the height afterwards undoes the creation. Two native pointers to the same buffer are
    // separate Lua objects, so == is false and Equals has to be used. The size of 3 x 5 assigned
    // with the descriptor is what the last check relies on.
    check({
        {"rt = RenderTexture.RenderTexture(0, 4, 24) return rt:Create(), rt:IsCreated()", "false, false"},
        {"rt.width = 8 return rt:Create(), rt:IsCreated(), RenderTexture.SupportsStencil(rt)",
         "true, true, true"},
        {"rt.height = 2 return rt:IsCreated(), rt.descriptor:_Get_('height'):ToString()", "false, 2"},
        {"local other = RenderTexture.GetTemporary_9(rt.descriptor) return other.width, other.depth",
         "8, 24"},
        {"rt.descriptor = RenderTexture.GetTemporary_8(3, 5, 16, 1, 2, 4, 6, 7, true).descriptor "
         "return rt.width, rt.height, rt.depth, rt.format, rt.sRGB, rt.antiAliasing, rt.memorylessMode, "
         "rt.vrUsage, rt.useDynamicScale",
         "3, 5, 16, 1, true, 4, 6, 7, true"},
        {"local a, b = rt:GetNativeDepthBufferPtr(), rt:GetNativeDepthBufferPtr() "
         "return a == b, a:Equals(b), rt.colorBuffer:Equals(rt.depthBuffer)",
         "false, true, false"},
        {"RenderTexture.GetTemporary(256, 256)", "bad argument #3", error},
        {"RenderTexture.GetTemporary_9(nil)", "bad argument #1", error},
        {"rt:SetGlobalShaderProperty('_Mirror')", ""},
    });
    // The script set rt as a global shader texture, so the name has to lead to the texture with
    // the height of 5.
    EXPECT_EQ(Graphics::current().shaders.GetTexture("_Mirror")->height(), 5);
}

TEST_F(TexturesTest, ThePoolLendsEachTextureOnceAndDropsWhatLiesUnused) {
    const Ref<RenderTexture> first = RenderTexture::GetTemporary(8, 8), own = make<RenderTexture>(8, 8, 0);
    first->surface().clear(red);
    first->filterMode = FilterMode::Point;
    first->setName("used");
    // Handing first back twice must not put it in the pool twice, and own, which didn't come from
    // the pool, must not enter it. Otherwise the requests below would lend one texture to two
    // users.
    for (RenderTexture* back : {first.get(), first.get(), own.get()}) RenderTexture::ReleaseTemporary(back);
    // A depth of 16 differs from the one first was made with, so the pool must not offer it here.
    EXPECT_NE(RenderTexture::GetTemporary(8, 8, 16), first);
    // After 16 unused frames a texture is still kept, after 17 it is gone, as the end of the test
    // shows. The check is an ASSERT because the lines after it rely on first being the texture
    // that was lent again, with contents, filter mode and name reset.
    for (int frame = 0; frame < 16; ++frame) engine.Step(0);
    ASSERT_EQ(RenderTexture::GetTemporary(8, 8), first);
    EXPECT_TRUE(first->image().at(0, 0) == Color32{} && first->filterMode == FilterMode::Bilinear &&
                !first->name());
    const Ref<RenderTexture> second = RenderTexture::GetTemporary(8, 8);
    EXPECT_TRUE(second != first && second != own);

    RenderTexture::ReleaseTemporary(second.get());
    for (int frame = 0; frame < 17; ++frame) engine.Step(0);
    // A Ref turns false once its object is destroyed, even while the Ref is still held. first
    // survives the same frames because it is on loan and was not returned.
    EXPECT_TRUE(first && !second);
}

TEST_F(TexturesTest, ASpriteIsAQuadUntilItIsOverridden) {
    // The sprite covers x 4 to 12 and y 0 to 4 of a 16 x 8 texture at 2 pixels per unit. Its pivot
    // of 0.25 lies 2 pixels, or 1 unit, in from the left, so the quad spans -1 to 3 and 0 to 2,
    // and its uv runs from 4/16, 0 to 12/16, 4/8.
    run("t = new(16, 8) s = Sprite.Create(t, rect(4, 0, 8, 4), v2(0.25, 0), 2, 0, 0, v4(1, 2, 3, 1))");
    // Overriding points are in units from the pivot: (1, 1) is pixel 4 + 2 + 1 * 2 = 8 across and
    // 2 up, giving uv (0.5, 0.25). Indices are cut to 16 bits, so 65536 becomes 0, 2.9 becomes 2
    // and -1 becomes 65535, which then fails the vertex check. Shapes are counted from 0, so 2 is
    // out of range among 2. Destroying the texture leaves the sprite alive with zero uv.
    check({
        {"return s.pivot, s.border, s.bounds.center, s.bounds.size",
         "Vector2(2, 0), Vector4(1, 2, 3, 1), Vector3(1, 1, 0), Vector3(4, 2, 0)"},
        {"return #s.triangles, s.vertices[1], s.vertices[3], s.uv[1], s.uv[3]",
         "6, Vector2(-1, 0), Vector2(3, 2), Vector2(0.25, 0), Vector2(0.75, 0.5)"},
        {"local list = {} return s:GetPhysicsShapeCount(), s:GetPhysicsShape(0, list), #list", "1, 4, 0"},
        {"three = {v2(0, 0), v2(1, 1), v2(1, 0)} s:OverrideGeometry(three, {65536, 1, 2.9}) "
         "return s.uv[2], unpack(s.triangles)",
         "Vector2(0.5, 0.25), 0, 1, 2"},
        {"s:OverrideGeometry(three, {0, 1, -1})", "no vertex 65535", error},
        {"s:OverrideGeometry(three, {0, 1})", "2 indices", error},
        {"s:OverridePhysicsShape({three, three}) return s:GetPhysicsShapePointCount(1)", "3"},
        {"s:OverridePhysicsShape({{v2(0, 0)}})", "not 1", error},
        {"s:GetPhysicsShape(2)", "no shape 2 among 2", error},
        {"return Sprite.Create_5(nil, rect(0, 0, 1, 1), v2()), Sprite.expand_Create_5(t, 0, 0, 1, 1, 0, "
         "0).pixelsPerUnit",
         "nil, 100"},
        {"Sprite.expand_Create(t, 0, 0, 1, 1, 0, 0)", "bad argument #8", error},
        {"Sprite.Create_5(t, rect(9, 0, 8, 4), v2())", "8 x 4 at (9, 0)", error},
        {"Sprite.Create_4(t, rect(0, 0, 8, 4), v2(), 0)", "0 is not above 0", error},
        {"t.DestroyImmediate(t) return s.texture, s.uv[2]", "nil, Vector2(0, 0)"},
    });
}

TEST_F(TexturesTest, ComeFromBundlesWithTheirSprites) {
    ColorImage picture(4, 2, red);
    // Two transparent pixels in row 0 give alphaAt something to find; row 1 stays opaque.
    picture.at(2, 0).a = picture.at(1, 0).a = 0;
    const ImageCodec::Bytes png = ImageCodec::encodePng(picture);
    const TestBundle icons(R"(<bundle name="icons">
        <asset class="Texture2D" as="sheet" name="sheet" mipmap="1" picture="sheet.png" filterMode="0"/>
        <asset class="Sprite" name="all" texture="sheet"/>
        <asset class="Sprite" name="right" texture="sheet" rect="2 0 2 1" pivot="1 0" border="1 0 0 0" pixelsPerUnit="2"/>
        <asset class="RenderTexture" name="mirror" width="8" height="2" depth="24"/>
      </bundle>)",
                           {&Texture2D::Type, &Sprite::Type, &RenderTexture::Type},
                           {{"sheet.png", {png.begin(), png.end()}}});
    // GoogleTest evaluates the streamed part just when the check fails, so log[0] is not touched
    // while the log is empty.
    EXPECT_TRUE(log.empty()) << log[0];
    const Texture2D& sheet = *icons.asset<Texture2D>();
    EXPECT_TRUE(sheet.level() == picture && sheet.mipmapCount() == 3 &&
                sheet.filterMode == FilterMode::Point);
    // Without a rect attribute the sprite takes the whole texture.
    EXPECT_EQ(icons.asset<Sprite>(1)->rect(), (Rect{0, 0, 4, 2}));
    const Sprite& right = *icons.asset<Sprite>(2);
    EXPECT_EQ(right.vertices()[0], (Vector2{-1, 0}));
    // The expected values fit positions in pixels of the sprite's rect: 1 lies halfway between a
    // transparent and an opaque pixel, and 9 is clamped to the last one. At (0, 1) the opaque row
    // above must not be mixed in, as it lies outside the rect.
    EXPECT_TRUE(right.alphaAt({0, 1}) == 0 && right.alphaAt({1, 0}) == 0.5f && right.alphaAt({9, 0}) == 1);
    EXPECT_EQ(icons.asset<RenderTexture>(3)->image().pixels.size(), 16u);
}

} // namespace
