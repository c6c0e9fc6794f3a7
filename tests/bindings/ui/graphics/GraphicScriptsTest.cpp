/*
 * Runs images, masks, canvas orders, sprite lists and the video player through Lua and compares
 * the returned values as text. The fixture gives the scripts a texture and an image, and the tests
 * go on to build their own globals, which later rows and chunks reuse, so the order of the rows
 * matters. An empty result from run means that the chunk neither failed nor returned anything.
 * Where time counts, the C++ side steps the engine between two chunks, a quarter of a second at a
 * time.
 */
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/rendering/module.h"
#include "engine/audio/VideoPlayer.h"
#include "gameutil/GameUtil.h"
#include "tests/support/Pairs.h"
#include "tests/support/UITest.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Image.h"
#include "ui/graphics/ImageSpriteSelector.h"
#include "ui/graphics/Mask.h"
#include "ui/graphics/RawImage.h"
#include "ui/graphics/RendererView.h"
#include "ui/graphics/SpriteListAnimator.h"
#include "ui/graphics/UIVideoPlayer.h"

using namespace Bindings;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace {

// Shared ground for these tests: registers GameUtil, hands over the texture and makes the global
// image on the canvas. The check on that image is an EXPECT because the ASSERT macros return from
// their function, which a constructor does not allow.
struct GraphicScripts : UITest<engineGraphicsModule, engineRenderingModule> {
    GraphicScripts() {
        GameUtil::Register(LuaInterface::wLua::L->L());
        give("texture", texture.get());
        EXPECT_EQ(run("image = add('Image', canvas)"), "");
    }

    // The sprites are named as their entries are.
    template <class Entry> std::vector<Entry> entries(std::initializer_list<const char*> names) {
        std::vector<Entry> all;
        for (const char* name : names) {
            // The sprites cut the same 4 by 4 corner from the texture and differ in name alone, so
            // image.sprite.name tells the tests which one is shown.
            all.push_back({{name, Sprite::Create(texture.get(), {0, 0, 4, 4}, {})}});
            all.back().sprite->setName(name);
        }
        return all;
    }
    // Finds the image by type and not by name, so it suits tests in which a single Image exists.
    SceneNode* imageNode() {
        return as<Component>(EngineObject::FindObjectOfType(&UI::Image::Type))->sceneNode();
    }
    // The step length is part of the expected results: a video of 0.5 s lasts two steps, and 14
    // sprites a second make 3.5 per step.
    void frames(int count) {
        while (count-- > 0) engine.Step(0.25f);
    }

    // Expected sizes derive from 8 by 4: a uvRect 2 wide and 0.5 high gives SetNativeSize 8 * 2 =
    // 16 by 4 * 0.5 = 2.
    Ref<Texture2D> texture = make<Texture2D>(8, 4);
};

// Assigns properties and reads them back. The two base classes, Graphic and MaskableGraphic, are
// tried on an Image. The options name values for properties that take objects, and groups of
// properties that change together, as mainTexture does with sprite.
TEST_F(GraphicScripts, PropertiesReadBack) {
    // The options below refer to these two globals by name, so they must exist before the first
    // class is tried.
    run("sprite = Sprite.Create_5(texture, rect(0, 0, 4, 4), v2()) "
        "material = Material.Material(Graphic.get_defaultGraphicMaterial().shader)");
    const std::tuple<const TypeInfo&, const char*, PairOptions> classes[]{
        {Graphic::Type,
         "Image",
         {.values = "material = material", .linked = "material materialForRendering"}},
        {MaskableGraphic::Type, "Image", {.skipped = "onCullStateChanged"}},
        {UI::Image::Type,
         "Image",
         {.values = "sprite = sprite, overrideSprite = sprite, material = material",
          .linked =
              "sprite mainTexture preferredWidth preferredHeight, eventAlphaThreshold hitTestMinimumAlpha, "
              "overrideSprite mainTexture preferredWidth preferredHeight"}},
        {RawImage::Type, "RawImage", {.values = "texture = texture", .linked = "texture mainTexture"}},
        {GraphicRaycaster::Type, "GraphicRaycaster", {.skipped = "eventCamera"}},
        {Mask::Type, "Mask", {}},
        {RendererView::Type, "RendererView", {}},
        {SpriteListAnimator::Type, "SpriteListAnimator", {}},
        {UIVideoPlayer::Type, "UIVideoPlayer", {}},
    };
    for (const auto& [type, made, options] : classes)
        EXPECT_EQ(run(eachPair(type, fmt::format("add('{}', canvas)", made), options)), "") << type.fullName;
}

TEST_F(GraphicScripts, AColourComesFromItsCodeAndCanBeTakenBack) {
    // Colour parts are fractions of 1; the added .5 rounds to the nearest byte, as the format
    // drops what follows the point.
    run(R"(function bytes()
               local r, g, b, a = image:expand_get_color()
               return ('%02X%02X%02X%02X'):format(r * 255 + .5, g * 255 + .5, b * 255 + .5, a * 255 + .5)
           end
           function from(code) image:ChangeColorHex(code) return bytes() end)");
    // The code loses its '#' and '0x' marks wherever they stand and is then read in pairs. Missing
    // pairs count as FF and a single last digit is dropped, so 12345 gives 12, 34, FF, FF. Spaces
    // stay: ' A0x#B ' becomes ' A' and 'B ', read as 0A and 0B, but a pair of two spaces fails. A
    // capital 0X is not removed. ChangeColorHex saves the present colour before it reads the code,
    // so even the failing from(nil) leaves FF000000 for RestoreColor to bring back.
    check({
        {"image:RestoreColor() return bytes()", "00FF00FF"},
        {"return from'#FF0000', from'0x00ff0080', from'', from'12345', from'#11223344FF', from' A0x#B '",
         "FF0000FF, 00FF0080, FFFFFFFF, 1234FFFF, 11223344, 0A0BFFFF"},
        {"from'#FF0000' from'#0000FF' image:RestoreColor() return bytes()", "FF0000FF"},
        {"from'0X112233'", "'0X' is no hexadecimal byte", error},
        {"from'11-2'", "FormatException", error},
        {"from'11  '", "FormatException", error},
        {"image:expand_set_color(1) from(nil)", "NullReferenceException", error},
        {"image:expand_set_color(0) image:RestoreColor() return bytes()", "FF000000"},
    });
}

TEST_F(GraphicScripts, WhatIsMissingOrDestroyedGivesNilOrAnError) {
    give("pointer", make<EventSystems::PointerEventData>(nullptr).get());
    check({
        {"return add('Image').canvas, image.canvas == canvas, image.depth, ScaleMode.Fit",
         "nil, true, -1, 2"},
        {R"(image.material = Material.Material(image.material.shader) destroy(image.material)
            return image.material == Graphic.get_defaultGraphicMaterial())",
         "true"},
        {R"(raw = add('RawImage') raw.texture = texture raw:expand_set_uvRect(0, 0, 2, 0.5) raw:SetNativeSize()
            destroy(texture)
            return raw.texture, raw.mainTexture == Texture2D.get_blackTexture(), raw.rectTransform.sizeDelta)",
         "nil, true, Vector2(16, 2)"},
        {R"(local event = image.onCullStateChanged image.onCullStateChanged = nil
            image:AddOmbraEventListener(image.onCullStateChanged, function(now) culled = now end)
            image:expand_Cull(0, 0, 10, 10, false)
            return image.onCullStateChanged ~= event, culled)",
         "true, true"},
        {"image.onCullStateChanged = add('PointerClickTrigger').onTrigger", "CullStateChangedEvent expected",
         error},
        {"lonely = add('GraphicRaycaster') return lonely:Raycast(nil)", ""},
        {"return lonely.eventCamera", "has no canvas", error},
        {"caster = canvas:GetComponent('GraphicRaycaster') caster:Raycast(nil)", "PointerEventData", error},
        {"local list = {} caster:Raycast(pointer, list) return #list, caster.eventCamera", "0, nil"},
        {"add('RendererView'):GetSortingOrder()", "no canvas", error},
        {"destroy(image.sceneNode) image:expand_set_color(1) image:Rebuild(3) return image:expand_Raycast(0, "
         "0)",
         "false"},
        {"image:CrossFadeAlpha(0, 1)", "destroyed", error},
    });
}

TEST_F(GraphicScripts, ATapReachesAnImageUnlessAMaskCutsItOff) {
    run(R"(local trigger = image.sceneNode:AddComponent('PointerClickTrigger')
           taps = 0 trigger:AddOmbraEventListener(trigger.onTrigger, function() taps = taps + 1 end))");
    tap(imageNode());
    // The image's centre now lies 60 beside the mask's and is cut off, so the tap on the node must
    // not count. The later tap at (660, 360) meets a part that the mask still shows, which proves
    // that the image was not simply switched off.
    run("image.transform:SetParent(add('RectMask', canvas).transform) image.transform.anchoredPosition = "
        "v2(60, 0)");
    tap(imageNode());
    EXPECT_EQ(run("return taps"), "1");
    tap(Vector2{660, 360});
    EXPECT_EQ(run("return taps"), "2");
}

TEST_F(GraphicScripts, AWindowMovesToOtherSortingOrdersWithItsRenderers) {
    // Orders from 100 up to 200 move to start at 500: 100 becomes 500 and 150 becomes 550, while
    // 250 lies outside and stays. The inactive canvas a is moved too. Renderers in a view go one
    // above their canvas, so the model gets 551, which is also the highest order used and the
    // value returned. Setting b alone to 7 likewise gives 8.
    check({
        {R"(helper, window = CanvasSortingOrderHelper, add('RectTransform', canvas)
            return helper.SetCanvasSortingOrderEx(window.sceneNode, 100, 500, 200))",
         "501"},
        {R"(function nested(order)
                local one = add('Canvas', window) one.overrideSorting = true one.sortingOrder = order return one
            end
            a, b, c = nested(100), nested(150), nested(250)
            view = add('RendererView', b) model = add('MeshRenderer', view)
            a.sceneNode:SetActive(false)
            return helper.SetCanvasSortingOrderEx(window.sceneNode, 100, 500, 200),
                   a.sortingOrder, b.sortingOrder, c.sortingOrder, model.sortingOrder)",
         "551, 500, 550, 250, 551"},
        {"return helper.SetCanvasSortingOrder(b, 7, 32767), model.sortingOrder", "8, 8"},
        {"helper.SetCanvasSortingOrder(nil, 0, 0)", "NullReferenceException", error},
        {"destroy(c) helper.SetCanvasSortingOrder(c, 0, 0)", "destroyed", error},
        {"hidden = add('RendererView', a) GameUtil.SetAllRendererViewVisible(window.sceneNode) return "
         "hidden.visible",
         "false"},
    });
    // The view passes its visibility on to its renderers during a frame, so the model is read
    // after one.
    frames(1);
    EXPECT_EQ(run("return model.enabled"), "false");
}

TEST_F(GraphicScripts, ASelectorGoesByNamesAndKeepsItsPlace) {
    auto* selector = imageNode()->AddComponent<ImageSpriteSelector>();
    give("selector", selector);
    check({{"return selector.Sprites", "NullReferenceException", error}});
    selector->setSprites(entries<ImageSpriteSelector::OneSprite>({"a", "b", "c"}));
    run("function shown() return selector.spriteName, image.sprite and image.sprite.name end");
    // What the selector remembers is a place, not a name. In a, b, c the name 'b' is place 1.
    // After the list becomes b, c, place 1 is 'c', so choosing 'c' changes no place and the image
    // keeps showing b. With a single entry left, place 1 has no name, yet the image still stays.
    // An unknown name such as 'z' clears it.
    check({
        {"return selector:GetSpriteByName('c').name, selector:GetSpriteByName(nil), shown()",
         "c, nil, , nil"},
        {"selector.spriteName = 'b' return shown()", "b, b"},
        {"all = selector.Sprites selector.Sprites = {all[1], 5}", "userdata expected", error},
        {"selector.Sprites = {all[2], all[3]} selector.spriteName = 'c' return shown()", "c, b"},
        {"selector.Sprites = {all[1]} selector.spriteName = nil return shown()", ", b"},
        {"selector.spriteName = 'z' return shown()", ", nil"},
    });
}

TEST_F(GraphicScripts, AnAnimatorPlaysTheSpritesWithItsPrefix) {
    auto* source = SceneNode::Create()->AddComponent<SpriteList>();
    source->setSprites(entries<SpriteList::OneSprite>({"run_0", "idle_0", "run_1"}));
    give("source", source);
    // The prefix run_ picks run_0 and run_1 and skips idle_0 between them. Before fps is set, the
    // first sprite is shown and the animator stays disabled.
    check({
        {"animator = image.sceneNode:AddComponent('SpriteListAnimator') animator:Refresh()", "no sprite list",
         error},
        {"list = image.sceneNode:AddComponent('SpriteList') animator:Refresh()", "given no sprites", error},
        {"animator:ReplaceSpriteList(nil)", "NullReferenceException", error},
        {R"(animator:ReplaceSpriteList(source) animator.spriteNamePrefix = 'run_' animator:RefreshAndPlay()
            return image.sprite.name, animator.enabled)",
         "run_0, false"},
        {"animator.fps = 14 animator:RefreshAndPlay()", ""},
    });
    frames(1);
    // The step holds 0.25 * 14 = 3.5 sprite times, and an odd number of changes between two
    // sprites ends on run_1. An infinite fps must still allow a refresh. Entries read from a list
    // are copies: renaming one to walk leaves the list's own at idle_0. When no name has the
    // prefix, the image is emptied and the animator stops, and replacing this list's entries
    // leaves the source with its three.
    check({
        {"return image.sprite.name, animator.enabled", "run_1, true"},
        {"animator.fps = 1 / 0 animator:Refresh() return image.sprite.name", "run_0"},
        {"all = list.sprites all[2].name = 'walk' return OneSprite.get_name == nil, all[2].name, "
         "list.sprites[2].name",
         "false, walk, idle_0"},
        {"list.sprites = {all[2]} animator:Refresh() return image.sprite, animator.enabled, #source.sprites",
         "nil, false, 3"},
    });
}

TEST_F(GraphicScripts, AVideoCallsBackOnceAndKeepsNoFunction) {
    engine.application.streamingAssetsPath = "/shipped";
    // The callback '?' marks functions that must not be called, so a question mark in heard means
    // a mistake. The table kept has weak keys: a function stays in it just as long as something
    // else holds it.
    run(R"(video, heard, kept = add('UIVideoPlayer', canvas), '', setmetatable({}, {__mode = 'k'})
           video.videoName = 'a.mp4'
           function say(word) local f = function() heard = heard .. word end kept[f] = true return f end
           function state() return heard, video.sceneNode:GetComponent('RawImage').texture ~= nil end
           video:PlayWithCallbacks(say'?', say'?'))");
    frames(1);
    EXPECT_TRUE(logged("there is no video /shipped/a.mp4\nWhen playing video: /shipped/a.mp4"));

    // Replaces the device with one that opens any path as a 16 by 9 video of 0.5 s, so the steps
    // need no file.
    enginePart<VideoDevice>().open = [](const std::string&) { return VideoDevice::Video{16, 9, 0.5}; };
    // A second play request is ignored while a video runs or while the player is disabled, and a
    // looping video calls back for its start but not at its ends. A finish callback may stop and
    // start the player again. Play_2 takes slots of the Lua registry; after use slot 5000 no
    // longer gives its function, so the last step adds nothing to heard and ends in the logged
    // error below.
    const std::tuple<const char*, int, const char*> steps[]{
        {"video:PlayWithCallbacks(say'p', say'f') video:PlayWithCallbacks(say'?', say'?')", 2, "p, true"},
        {"", 1, "pf, false"},
        {"video.isLoop = true video:PlayWithCallbacks(say'p', say'?')", 9, "pfp, true"},
        {"video.enabled = false video:PlayWithCallbacks(say'?', say'?') video.enabled = true", 3,
         "pfp, false"},
        {"video.isLoop = false video:PlayWithCallbacks(nil, function() video:Stop() video:Play() end)", 4,
         "pfp, true"},
        {R"(video:Stop() local registry = debug.getregistry() registry[5000], registry[5001] = say'1', say'2'
            video:Play_2(5000, 5001))",
         3, "pfp12, false"},
        {"video:Play_2(-2, 5000)", 3, "pfp12, false"},
    };
    for (const auto& [chunk, count, expected] : steps) {
        EXPECT_EQ(run(chunk), "");
        frames(count);
        EXPECT_EQ(run("return state()"), expected) << chunk;
    }
    EXPECT_TRUE(logged("attempt to call a nil value"));

    // The start callback destroys the player that is calling it, so the finish callback must not
    // follow.
    run("video:PlayWithCallbacks(function() destroy(video.sceneNode) end, say'?')");
    frames(3);
    // References dropped on the C++ side must leave the registry before the collection below;
    // otherwise their functions would still be held and next(kept) would find one.
    LuaInterface::LuaRegistryRef::releaseDropped();
    EXPECT_EQ(run("collectgarbage() return heard, next(kept)"), "pfp12, nil");
}

} // namespace
