/*
 * Takes pictures of a running game through its script functions, saves, cuts and converts them as
 * files, and compares pixels, file contents and log lines with what is due. The fixture splits the
 * screen into two plain colours, so one row of a picture tells which part of the screen it shows.
 * A chunk requests a screenshot, the frame played after it calls `keep`, and `shot()` then reads
 * the texture that `keep` left in the Lua global `shot`. Files go below `folder`, which the
 * scripts reach as `home`.
 */
#include "native/File.h"
#include "tests/app/hud/Painter.h"
#include "tests/app/hud/ScreenGame.h"
#include "ui/views/CameraCaptureHelper.h"
#include "util/image/ImageCodec.h"

#include <set>

using namespace OmbraEngine;
using namespace std::literals;

namespace {

// The cameras clear with alpha 0, yet screenshots are compared with alpha 255: a picture of the
// screen is opaque.
constexpr Color32 pureRed{255, 0, 0, 255}, pureBlue{0, 0, 255, 255}, pureBlack{0, 0, 0, 255};

// The left half of the screen is red, the right one blue.
class PicturesTest : public ScreenGame {
protected:
    // The `ui` camera is switched off so that both halves stay plain. `keep` also counts its
    // calls, which tells a call with nil from no call at all.
    PicturesTest() {
        EXPECT_EQ(run("home = [[" + folder.string() + R"lua(/]]
            ui.enabled = false
            local right = add('Camera')
            eye.viewportRect, right.viewportRect = rect(0, 0, 0.5, 1), rect(0.5, 0, 0.5, 1)
            eye:expand_set_backgroundColor(1, 0, 0, 0) right:expand_set_backgroundColor(0, 0, 1, 0)
            function keep(texture) shot, calls = texture, (calls or 0) + 1 end)lua"),
                  "");
    }
    // Needs a texture in `shot`, since the pointer is used untested. Where a capture may give nil,
    // look at `shot` from Lua instead.
    const ColorImage& shot() { return global<Texture2D>("shot")->image(); }
    std::string contentOf(const char* file) { return OrvelMobile::FileRange::wholeOf(folder / file).read(); }
    ColorImage pictureIn(const char* file) {
        return ImageCodec::decode(ImageCodec::dataOf(contentOf(file))).image;
    }
    std::set<std::string> filesIn(const char* part) {
        std::set<std::string> names;
        for (const auto& entry : std::filesystem::directory_iterator(folder / part))
            names.insert(entry.path().filename());
        return names;
    }
    // Gives the size and both ends of row 0: enough to tell left from right and to see padding at
    // the right edge, but nothing about the other rows.
    static auto ends(const ColorImage& picture) {
        return std::tuple(picture.width, picture.height, picture.at(0, 0), picture.at(picture.width - 1, 0));
    }
};

TEST_F(PicturesTest, AScreenshotIsScaledDownSavedCutAndReadBack) {
    // `shot` is still nil in the result because the callback waits for the frame played
    // afterwards. The limit of 256 divides both sides by 5, so 1280 x 720 becomes 256 x 144.
    EXPECT_EQ(runAndPlay("return GameUtil.ScreenShot(0, 0, 1280, 720, 256, keep), shot"), "true, nil");
    EXPECT_EQ(ends(shot()), std::tuple(256, 144, pureRed, pureBlue));
    // The first cut has one path as source and target, so the picture must be read before it is
    // overwritten. Its limit of 64 divides 256 x 144 by 4, which gives 64 x 36.
    check(
        {{"GameUtil.SavePicture(home .. 'shots/a.png', shot) GameUtil.SavePicture(home .. 'shots/b.jpg', "
          "shot)",
          ""},
         {"return GameUtil.LuaCutImage(0, 0, 64, home .. 'shots/a.png', home .. 'shots/a.png')", "true"},
         {"return GameUtil.LuaCutImage(512, 0, 64, home .. 'shots/b.jpg', home .. 'shots/c', 90)", "true"}});
    EXPECT_EQ(ends(pictureIn("shots/a.png")), std::tuple(64, 36, pureRed, pureBlue));
    // Without an extension the format shows in the bytes alone. The width 32 is 256 / 8, the
    // factor that brings the requested 512 down to 64.
    EXPECT_TRUE(ImageCodec::isJpeg(ImageCodec::dataOf(contentOf("shots/c"))));
    EXPECT_EQ(pictureIn("shots/c").width, 32);

    // Asks for columns 1270 to 1289 of a screen 1280 wide: the first ten are blue, the ten beyond
    // the edge come out black.
    runAndPlay("GameUtil.ScreenShot(1270, 0, 20, 10, 20, keep)");
    EXPECT_EQ(ends(shot()), std::tuple(20, 10, pureBlue, pureBlack));
    EXPECT_EQ(log, emptyLog);
}

TEST_F(PicturesTest, AScreenshotOfLayersHasACameraOfItsOwnAndLeavesNothing) {
    const auto textures = [] { return EngineObject::FindObjectsOfTypeAll(&RenderTexture::Type).size(); };
    const std::size_t before = textures();
    // Columns 640 to 999 are blue on the screen, but here the last pixel is red too: one camera
    // fills the whole width with the background of `eye`.
    runAndPlay("GameUtil.ScreenShotWithLayerMask(0, 0, 1000, 10, 0, 1, keep)");
    EXPECT_EQ(ends(shot()), std::tuple(1000, 10, pureRed, pureRed));
    // 1000 + 400 passes the edge at 1280, so 280 columns are red and the other 120 black.
    runAndPlay("GameUtil.ScreenShotWithLayerMask(1000, 700, 400, 10, 0, 1, keep)");
    EXPECT_EQ(ends(shot()), std::tuple(400, 10, pureRed, pureBlack));
    EXPECT_EQ(textures(), before);
    check({{"return eye.transform.childCount", "0"}});

    // The camera goes after the request but before the frame that would serve it. The callback
    // still comes, as the third call, and brings nil.
    runAndPlay("GameUtil.ScreenShotWithLayerMask(0, 0, 10, 10, 0, 1, keep) destroy(eye.sceneNode)");
    check({{"return shot, calls", "nil, 3"},
           {"GameUtil.ScreenShotWithLayerMask(0, 0, 10, 10, 0, 1, keep)", "main camera", error}});
}

TEST_F(PicturesTest, WhatCannotBeDoneIsRefusedAndChangesNoFile) {
    runAndPlay("GameUtil.ScreenShot(0, 0, 64, 64, 0, keep)");
    run("GameUtil.SavePicture(home .. 'whole.jpg', shot)");
    // `old` is the target that failed cuts must not touch, and `alpha` holds 64 * 64 bytes, one
    // for each pixel of `whole.jpg`.
    write("broken.jpg", contentOf("whole.jpg").substr(0, 300));
    write("old", "as it was");
    write("alpha", std::string(64 * 64, '\x80'));
    check({{"GameUtil.ScreenShot(0, 0, 1281, 1, 0, keep)", "ScreenShot: size params must valid number"},
           {"GameUtil.ScreenShotWithLayerMask(-1, 0, 1, 1, 0, 0)",
            "ScreenShotWithLayerMask: size params must valid number"},
           {"GameUtil.ScreenShot(0, 0, 1, 1, 0)", "ScreenShot: #6 param must be function"},
           {"GameUtil.SavePicture(home .. 'a.PNG', shot)",
            R"(SavePicture: #1 param file name extension must be ".jpg" or ".png", received ".PNG".)"},
           {"GameUtil.SavePicture('a.png', shot)", "names no folder", error},
           {"GameUtil.LuaCutImage(0, 0, 0, home)", "LuaCutImage: #6 #7 param must be string"},
           {"return GameUtil.LuaCutImage(8, 8, 0, home .. 'broken.jpg', home .. 'old')", "false"},
           {"return GameUtil.LuaCutImage(8, 8, 0, home .. 'alpha', home .. 'old')", "false"},
           {"return GameUtil.LuaCutImage(-8, 8, 0, home .. 'whole.jpg', home .. 'old')", "false"},
           {"function bytes(name) return GameUtil.ReadSystemFileAllContentBytes(home .. name) end "
            "shot = GameUtil.GenAlphaTexFromJPG(bytes('whole.jpg'), bytes('alpha')) "
            "return GameUtil.GenAlphaTexFromJPG(bytes('broken.jpg'), bytes('alpha')), "
            "GameUtil.GenAlphaTexFromJPG('a')",
            "nil, nil"}});
    // `shot` comes from the good pair at the start of the last chunk; the two bad calls after it
    // return nil and leave it alone.
    EXPECT_EQ(shot().at(5, 5).a, 0x80);
    EXPECT_EQ(contentOf("old"), "as it was");
    EXPECT_EQ(linesWith("LuaCutImage [" + (folder / "old").string() + "] Exception: "), 3);
}

TEST_F(PicturesTest, AGifBecomesAPngUnlessItIsCut) {
    // The suffix `sv` keeps the zero bytes. Taken as a plain C string, the literal would end after
    // seven bytes.
    const auto gif = "GIF89a\1\0\1\0\x80\0\0\xff\0\0\0\0\0,\0\0\0\0\1\0\1\0\0\2\2\x44\1\0;"sv;
    write("gifs/dot.gif", gif);
    write("gifs/cut.gif", gif.substr(0, 31));
    check({{"return GameUtil.gifConvertPng(home .. 'gifs/dot.gif'), GameUtil.gifConvertPng(home .. "
            "'gifs/cut.gif')",
            "0, -1"}});
    EXPECT_EQ(pictureIn("gifs/dot.png"), ColorImage(1, 1, pureRed));
    EXPECT_EQ(filesIn("gifs"), (std::set{"cut.gif"s, "dot.gif"s, "dot.png"s}));
    EXPECT_EQ(linesWith("cut.gif"), 1);
}

TEST_F(PicturesTest, PhotosStayInTheGalleryAndReplaceNone) {
    runAndPlay("GameUtil.ScreenShot(0, 0, 8, 8, 0, keep)");
    // Folders are dropped from the first four names, so three of them ask for `a.png` and get
    // numbers from 2 on. `c.JPG` and `d.png/` save nothing.
    check({{R"(for _, name in ipairs{'../a.png', 'a.png', home .. 'a.png', '..\\b.jpg', 'c.JPG', 'd.png/'} do
                   PhotoUtils.SavePhotoToGallery(name, shot, nil)
               end)",
            ""},
           {R"(PhotoUtils.SavePhotoToGallery('a.png\0.png', shot, ''))", "Illegal characters", error},
           {"PhotoUtils.SavePhotoToGallery('e.png', nil, '')", "texture", error}});
    EXPECT_EQ(filesIn("assets/pictures"), (std::set{"a.png"s, "a-2.png"s, "a-3.png"s, "b.jpg"s}));
    EXPECT_EQ(pictureIn("assets/pictures/a-3.png"), ColorImage(8, 8, pureRed));
    EXPECT_TRUE(logged("photo format must be png or jpg, now received .JPG"));
}

TEST_F(PicturesTest, ACaptureFindsTheOpacityAndPutsEverythingBack) {
    Camera& camera = *global<Camera>("eye");
    // The viewport covers half of the 8 x 2 target, hence a picture of 4 x 2.
    const auto own = make<RenderTexture>(8, 2, 0), active = make<RenderTexture>(1, 1, 0);
    camera.targetTexture = own;
    camera.clearFlags = CameraClearFlags::Depth;
    RenderTexture::setActive(active.get());
    const auto state = [&] {
        return std::tuple(camera.targetTexture.get(), camera.viewportRect, camera.clearFlags,
                          camera.backgroundColor, RenderTexture::active());
    };
    const auto before = state();

    Painter* painter = camera.sceneNode()->AddComponent<Painter>();
    // Each pixel reacts differently to what lies below it. Half red gives about (128, 0, 0) on
    // black and (255, 128, 128) on white, a gap that means opacity 128. Blue is the same on both
    // and so opaque, and the last column, left unpainted, must come out fully transparent.
    painter->paint = [](ColorImage& picture) {
        picture.at(0, 0) = lerp(picture.at(0, 0).toColor(), Color::red(), 0.5f).toColor32();
        picture.at(1, 0) = pureBlue;
        picture.at(2, 0) = {std::uint8_t(255 - picture.at(2, 0).r), 0, 0, 255}; // darker over white
    };
    run("shot = GameUtil.CaptureCameraWithAlpha(eye)");
    EXPECT_EQ(ends(shot()), std::tuple(4, 2, Color32{255, 0, 0, 128}, Color32{}));
    EXPECT_EQ(shot().at(1, 0), pureBlue);
    EXPECT_EQ(shot().at(2, 0), pureRed);
    EXPECT_EQ(state(), before);

    // Now the capture starts from inside the camera's own rendering. It is turned down with a log
    // line, and the camera must still get its settings back.
    painter->paint = [&](ColorImage&) { CameraCaptureHelper::CaptureWithAlpha(camera); };
    camera.Render();
    EXPECT_TRUE(logged("is rendering already"));
    EXPECT_EQ(state(), before);
}

} // namespace
