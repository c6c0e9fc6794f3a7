#include "engine/graphics/Mesh.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "gameutil/GameUtil.h"
#include "host/StopGameCleaner.h"
#include "tests/bindings/ui/text/TextScripts.h"
#include "tests/support/Bundle.h"
#include "tests/support/Pairs.h"
#include "ui/graphics/VertexHelper.h"
#include "ui/text/DisableTextGeneratorExFontCache.h"
#include "ui/text/FadeText.h"
#include "ui/text/Gradient.h"
#include "ui/text/Shadow.h"
#include "ui/text/TextLineAlign.h"
#include "util/Utf8.h"

using namespace OmbraEngine;
using namespace OmbraEngine::UI;
using OmbraEngineEx::TextGeneratorEx;

namespace {

struct Labels : TextScripts {
    Labels() { GameUtil::Register(LuaInterface::wLua::L->L()); }

    // What a chunk leaves in `l`: at once, or a frame later.
    Text* shown(std::string_view chunk) {
        Text* label = made(chunk);
        frame();
        return label;
    }
    template <class T = Text> T* made(std::string_view chunk) {
        EXPECT_EQ(run(chunk), "");
        lua_State* L = LuaInterface::wLua::L->L();
        const LuaInterface::StackGuard stack(L);
        lua_getglobal(L, "l");
        return LuaInterface::LuaStatic::CheckObj<T>(L, lua_gettop(L));
    }
    static std::string inView(Text* label) {
        const TextGeneratorEx& layout = *label->cachedTextGenerator();
        std::string text =
            utf8::fromUtf16(layout.LastInternalString().substr(0, layout.characterCountVisible()));
        std::ranges::replace(text, '\v', '|');
        return text;
    }
    static const Mesh& meshOf(const Graphic* graphic) { return *graphic->canvasRenderer()->mesh; }
    static const UIVertex* layoutOf(Text* label) { return label->cachedTextGenerator()->verts().data(); }
};

TEST_F(Labels, PropertiesReadBack) {
    const char* value = "font = Resources.Load('Fixed')";
    EXPECT_EQ(run(eachPair(Text::Type, "add('Text')",
                           {.values = value, .skipped = "mainTexture preferredWidth preferredHeight"})),
              "");
    EXPECT_EQ(run(eachPair(TextMesh::Type, "add('TextMesh')", {.values = value})), "");
    EXPECT_EQ(run(eachPair(Shadow::Type, "add('Outline')")), "");
    check({
        {"local l = label('a') l.text = nil return l.text", ""},
        {"return Text.expand_GetTextAnchorPivot(TextAnchor.UpperCenter)", "0.5, 1"},
        {"return Text.expand_GetTextAnchorPivot(9)", "0, 0"},
        {"return label('a'):expand_GetGenerationSettings(1, 2):ToString()",
         "OmbraEngine.TextGenerationSettings"},
        {"local l = label('a') return rawequal(l.cachedTextGenerator, l.cachedTextGenerator), "
         "l.mainTexture.width",
         "true, 256"},
    });
}

TEST_F(Labels, ALabelKnowsHowMuchRoomItTakes) {
    run("function size(text, width) local l = label(text, width) return l.preferredWidth, l.preferredHeight "
        "end");
    Font::addBuiltIn();
    check({
        {"return size('')", "0, 20"},
        {"return size('one two three')", "130, 40"},
        {"return size('你好，世界。你好')", "160, 40"},
        {"return size('a\\n')", "10, 40"},
        {"return size('<b>ab</b><size=40>c</size><color=red>d</color>')", "52, 40"},
        {"return size('a<quad size=30 width=2 />')", "70, 30"},
        {"return size('<b>a<', 1000)", "50, 20"},
        {"return size('a😀', 10)", "30, 40"},
        {"return add('Text').font, add('Text').preferredWidth", "nil, 0"},
        {"local l = label('abcdefghijklm') l.fontSize = 0 return l.preferredWidth, l.preferredHeight",
         "104, 32"},
        {"local l = label('Hello 你') l.font = Resources.Load('Arial') return l.preferredWidth, "
         "l.preferredHeight",
         "70, 23"},
    });
}

TEST_F(Labels, AFitterGivesALabelRoomForAllItsLinesAtAnyScale) {
    Text* label = shown(
        "l = label('one two\\nthree\\nfour') local fitter = l.sceneNode:AddComponent('ContentSizeFitter') "
        "fitter.horizontalMode, fitter.verticalMode = 2, 2");
    EXPECT_EQ(label->rectTransform()->size(), (Vector2{70, 60}));
    for (float scale = 0.5f; scale < 3; scale += 0.013f) {
        label->canvas()->setScaleFactor(scale);
        frame();
        ASSERT_EQ(inView(label), label->text()) << scale;
        ASSERT_EQ(label->cachedTextGenerator()->lines()[0].height, int(20 * scale));
    }

    shown("canvas.scaleFactor, canvas.enabled, l.text = 0.75, false, 'one'"); // measured without a canvas
    EXPECT_EQ(label->rectTransform()->size().x, 30);
    EXPECT_EQ(shown("canvas.enabled = true")->rectTransform()->size().x, 28);
}

TEST_F(Labels, WhatIsCutOffEndsInDots) {
    const std::pair<const char*, const char*> cases[]{
        {"'abc def'", "abc |def"},
        {"'abcdefghijklmno'", "abcdef|ghi..."},
        {"'一二三四五六七'", "一二三|四..."},
        {"'a\\nb\\nc'", "a\nb..."},
        {"'<b>a\\nb\\n</b>'", "<b>a\nb\n"},
        {"'<color=red>abcdefghijklmno</color>'", "<color=red>abcdef|ghi...</color>"},
        {"'a<\\\\\\\\b\\nabcdefgh'", "a<material><</material>\\b\nabc..."},
        {"'a\\nabcdef     g'", "a\nabc..."},
        {"'😀😀😀😀😀😀😀'", "😀😀😀|😀..."},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(inView(shown(fmt::format("l = label({}, 60, 40) l.ellipsisIfNeeded = true", text))),
                  expected);
    EXPECT_EQ(inView(shown("l.text, l.horizontalOverflow = 'a\\nb\\nc', 1")), "a\nb\n");
}

TEST_F(Labels, BestFitChoosesTheSizeWithEitherGenerator) {
    for (const bool isLegacy : {false, true}) {
        Text* label = made("l = label('abcd efgh', 100, 50) l.resizeTextForBestFit = true");
        if (isLegacy) label->sceneNode()->AddComponent<LegacyTextGenerator>();
        frame();
        EXPECT_EQ(label->cachedTextGenerator()->fontSizeUsedForBestFit(), 25);
        EXPECT_EQ(inView(label), isLegacy ? "abcd efgh" : "abcd |efgh");
        EXPECT_EQ(label->cachedTextGenerator()->lineCount(), 2);
        EXPECT_EQ(label->preferredHeight(), 20);
    }
}

TEST_F(Labels, TheMeshHasAQuadForWhatTakesRoom) {
    Text* label = shown("canvas.scaleFactor = 2 l = label('<i>a</i> \\f\\nb')");
    ASSERT_EQ(meshOf(label).vertexCount(), 4 * 4);
    EXPECT_EQ(meshOf(label).vertices()[14], (Vector3{-40, 10, 0}));
    EXPECT_EQ(meshOf(shown("l.font = nil")).vertexCount(), 0);

    const std::u16string_view text = u"a\v\f\vb\f";
    EXPECT_EQ(TextGeneratorEx::GetDummyCharPos(text, 1), 5);
    EXPECT_EQ(TextGeneratorEx::GetDummyCharPosWithOffset(text, 2, 1), -1);
    EXPECT_EQ(TextGeneratorEx::GetDummyCharPosWithOffset(text, 0, -1), 0);
    EXPECT_EQ(TextGeneratorEx::GetDummyCharPosWithOffset(text, 0, 1), 4);
}

TEST_F(Labels, EqualLabelsShareALayoutUntilTheGameStops) {
    Text* first = shown("l = label('a\\nb', 100, 20)");
    EXPECT_EQ(layoutOf(shown("l = label('a\\nb', 100, 20)")), layoutOf(first));
    EXPECT_EQ(inView(shown("l.verticalOverflow = 1")), "a\nb");
    EXPECT_EQ(inView(first), "a\n");

    auto* disabler =
        first->canvas()->sceneNode()->AddComponent<OmbraEngineEx::DisableTextGeneratorExFontCache>();
    EXPECT_NE(layoutOf(shown("l = label('a\\nb', 100, 20)")), layoutOf(first));
    EngineObject::DestroyImmediate(disabler);
    EXPECT_EQ(layoutOf(shown("l = label('a\\nb', 100, 20)")), layoutOf(first));

    EngineObject::DestroyImmediate(first->canvas()->sceneNode());
    frame();
    run("collectgarbage()");
    EXPECT_GT(font->references(), 2);
    StopGameCleaner::ClearAll();
    EXPECT_LE(font->references(), 2); // the resources, and a userdata
}

TEST_F(Labels, ASweepTakesTheFontOfALabelThatHasGone) {
    Text* old = shown("l = label('a') GameUtil.AddNotifyFontTextureChangeFont(Resources.Load('Fixed'))");
    const Weak<Font> own = as<Font>(engine.resources.keep(make<Font>(std::make_shared<FixedTypeface>())));
    old->setFont(own.get());
    frame();
    EngineObject::DestroyImmediate(old->sceneNode());
    run("l = nil collectgarbage()");
    engine.resources.UnloadUnusedAssets();
    frame();
    EXPECT_FALSE(own);
    EXPECT_EQ(run("return GameUtil.IsFontTextureChanged(Resources.Load('Fixed'))"), "false");
}

TEST_F(Labels, ARebuiltTextureReachesAllLabelsAndScripts) {
    Text* old = shown("font = Resources.Load('Fixed') l = label('a')");
    const auto followsTheFont = [&] {
        return meshOf(old).uv[3] == font->glyph('a', 20).uv.min() && !font->glyph('a', 20).needsPlace();
    };
    check({
        {"return GameUtil.IsFontTextureChanged(font), GameUtil.GetFontTextureSize(font)", "true, 256, 256"},
        {"GameUtil.AddNotifyFontTextureChangeFont(font) GameUtil.FontRequestCharactersInTexture(font, nil, "
         "9, 0) "
         "return GameUtil.IsFontTextureChanged(font)",
         "false"},
        {"GameUtil.IsFontTextureChanged(nil)", "Lua traceback:", error},
        {"GameUtil.GetFontTextureSize(l)", "OmbraEngine.Font expected", error},
    });
    shown("l = label('<size=150>一二</size>', 400, 400)"); // in the middle of a pass
    EXPECT_EQ(run("return GameUtil.IsFontTextureChanged(font), GameUtil.GetFontTextureSize(font)"),
              "true, 512, 512");
    EXPECT_TRUE(followsTheFont());

    shown("GameUtil.FontRequestCharactersInTexture(font, '三四五', 300, 0)"); // and outside of one
    EXPECT_TRUE(followsTheFont());
}

TEST_F(Labels, HostileTextsAndSettingsAreLaidOut) {
    for (const char* text :
         {"'\\255\\237\\160\\128a\\240\\159'", "('<b>'):rep(10000) .. 'a' .. ('</b>'):rep(10000)",
          "'<size=2000000000>ab</size>'", "('<color=a>'):rep(10000)", "'<quad ' .. ('a=1 '):rep(100000)",
          "'<quad size=2147483647 width=1e38 /><quad size=-5 width=nan />a'",
          "('\\r'):rep(99999) .. ('a'):rep(999)"}) {
        shown(fmt::format("l = label({}) l.ellipsisIfNeeded = true", text));
        EXPECT_EQ(run("return l.preferredWidth > 0, l.preferredHeight > 0"), "true, true") << text;
    }
    for (const char* change :
         {"l.lineSpacing = 0/0", "l.lineSpacing = -1/0", "l.fontSize = -7", "l.fontSize = 2^31 - 1",
          "l.alignment, l.fontStyle = 99, -1", "l.resizeTextMinSize, l.resizeTextMaxSize = -2^31, 2^31 - 1",
          "l.rectTransform:expand_set_sizeDelta(1/0, 1e38)", "l:expand_set_color(0/0, 0, 0, 0)"})
        shown(fmt::format("l = label('a b\\nc') l.resizeTextForBestFit, l.ellipsisIfNeeded = true, true {} "
                          "local _ = l.preferredHeight",
                          change));
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(Labels, AFadingTextHidesWhatIsOutsideOfItsWindow) {
    const auto hiding = [](auto... parts) {
        return fmt::format("<color=#ffffff00>{}</color>{}<color=#ffffff00>{}</color>", parts...);
    };
    auto* fade = SceneNode::Create()->AddComponent<FadeText>();
    fade->setOriginText("abcd😀gh");
    fade->setStartRatio(0.25f);
    fade->setEndRatio(0.7f);
    EXPECT_EQ(fade->text(), hiding("ab", "cd", "😀gh"));
    frame();
    EXPECT_EQ(fade->text(), hiding("ab", "cd😀", "gh"));
    fade->setStartRatio(2);
    EXPECT_EQ(fade->text(), hiding("abcd", "", "😀gh"));
}

TEST_F(Labels, SavedOnesAreClampedAndAnIconFindsItsLine) {
    const TestBundle bundle(
        R"(<bundle name="ui"><asset class="SceneNode">
             <component class="Text" as="text" m_Text="a&#10; b"><m_FontData m_FontSize="400" m_MinSize="500" m_MaxSize="10"/></component>
             <component class="TextLineAlign" m_alignTarget="icon" m_referenceText="text" m_alignOffset="1"/>
             <child><component class="RectTransform" as="icon"/></child>
           </asset></bundle>)",
        {&Text::Type, &OmbraEngineEx::TextLineAlign::Type, &RectTransform::Type});
    SceneNode* node = bundle.clone();
    give("node", node);
    EXPECT_EQ(
        run("l = node:GetComponent('Text') return l.fontSize, l.resizeTextMinSize, l.resizeTextMaxSize"),
        "300, 300, 300");
    shown("l.font, l.fontSize = Resources.Load('Fixed'), 20 "
          "icon, align = node.transform:GetChild(0), node:GetComponent('TextLineAlign') "
          "icon:expand_set_sizeDelta(8, 8)");
    check({
        {"align:AlignTextFirstLine() return icon:expand_get_anchoredPosition()", "0, 43"},
        {"align:AlignTextAtLine(1) return icon:expand_get_anchoredPosition()", "0, 23"},
        {"align:AlignTextAtLine(2) align:AlignTextAtLine(-1) return icon:expand_get_anchoredPosition()",
         "0, 23"},
        {"add('TextLineAlign'):AlignTextFirstLine()", ""},
    });
}

TEST_F(Labels, ShadowsLieBehindTheirGraphic) {
    const Mesh& mesh = meshOf(
        shown("l = label('a') l:expand_set_color(1, 0, 0, 0.5) "
              "effect = l.sceneNode:AddComponent('Outline') effect:expand_set_effectDistance(2, -800)"));
    ASSERT_EQ(mesh.vertexCount(), 20);
    const Vector3 offsets[]{{2, -600, 0}, {2, 600, 0}, {-2, -600, 0}, {-2, 600, 0}, {}};
    for (int layer = 0; layer < 5; ++layer) {
        EXPECT_EQ(mesh.vertices()[4 * layer], (Vector3{-50, 50, 0} + offsets[layer]));
        EXPECT_EQ(mesh.colors32()[4 * layer], (layer < 4 ? Color32{0, 0, 0, 64} : Color32{255, 0, 0, 128}));
        EXPECT_EQ(VertexHelper(mesh).GetIndexs().at(6 * layer + 4), 4 * layer + 3);
    }
    EXPECT_EQ(meshOf(shown("effect.useGraphicAlpha = false")).colors32()[0], (Color32{0, 0, 0, 128}));
    check({{"effect:ModifyMesh(nil)", "NullReferenceException", error},
           {"effect.enabled = false effect:ModifyMesh(nil)", ""}});
    EXPECT_EQ(meshOf(shown("l.sceneNode:AddComponent('Shadow')")).vertexCount(), 8);
}

TEST_F(Labels, OutlinesStopBeforeTheMeshIsTooLarge) {
    const Text* label = shown("l = label('a')");
    run("for i = 1, 20 do l.sceneNode:AddComponent('Outline') end"); // each makes five vertices of one
    frame();
    EXPECT_TRUE(logged("Mesh can not have more than 65000 vertices"));
    EXPECT_EQ(meshOf(label).vertexCount(), 0);
}

TEST_F(Labels, AGradientRunsOverEachLineOrTheWholeHeight) {
    constexpr Color32 white{255, 255, 255, 255}, black{0, 0, 0, 255};
    const auto colorsOf = [this](const std::string& graphic) {
        auto* colored = made<Graphic>("l = " + graphic);
        colored->sceneNode()->AddComponent<UI::Gradient>();
        frame();
        return meshOf(colored).colors32();
    };
    const auto text = colorsOf("label('a\\n\\nb<color=#400000>c</color>')");
    EXPECT_EQ(text, (std::vector<Color32>{white,
                                          white,
                                          black,
                                          black,
                                          white,
                                          white,
                                          black,
                                          black,
                                          {128, 0, 0, 255},
                                          {128, 0, 0, 255},
                                          {},
                                          {}}));
    EXPECT_EQ(colorsOf("add('Image', canvas)"), (std::vector{black, white, white, black}));
    EXPECT_EQ(colorsOf("add('Image', canvas) l.rectTransform:expand_set_sizeDelta(9, 0)"),
              std::vector(4, white));
}

} // namespace
