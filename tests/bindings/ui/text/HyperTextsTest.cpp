#include "engine/graphics/Mesh.h"
#include "engine/rendering/Camera.h"
#include "tests/bindings/ui/text/TextScripts.h"
#include "tests/support/Bundle.h"
#include "tests/support/Pairs.h"
#include "ui/graphics/SpriteListAnimator.h"
#include "ui/text/HyperText.h"
#include "ui/text/TextTypesetting.h"

using namespace Bindings;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;
using OmbraEngineEx::TextTypesetting;

namespace {

// Three lines of ten letters, from (100, 200) downwards. The test is its loader.
struct HyperTexts : TextScripts {
    HyperTexts() {
        const auto load = make<ResourceLoadFunc>();
        const auto unload = make<ResourceUnloadFunc>();
        load->call = [this](std::string_view, ResourceLoadFunc::Completion completion) {
            loads.push_back(std::move(completion));
            return int(loads.size());
        };
        unload->call = [this](int id) { released.push_back(id); };
        HyperText::SetResourceLoader(load.get(), unload.get());
        EXPECT_EQ(run(R"(
            above = with(box(canvas, 100, 140, 100, 60), 'PointerClickTrigger')
            text = with(box(above, 0, 0, 100, 60), 'HyperText')
            text.font, text.fontSize = font, 20
            local clicks = {}
            text:AddOmbraEventListener(text.onClick, function(href) clicks[#clicks + 1] = href end)
            above:AddOmbraEventListener(above.onTrigger, function() clicks[#clicks + 1] = 'above' end)
            function heard() local all = table.concat(clicks, ' ') clicks = {} return all end
            function link(href, words) return '<a href="' .. href .. '">' .. words .. '</a>' end
            function image(color) return '<image path="p" width=30 height=10 color=#' .. (color or 'ffffff') .. ' />' end
            function picture(index, of) return (of or text).transform:GetChild(index):GetComponent('Image') end)"),
                  "");
    }
    ~HyperTexts() override {
        EXPECT_EQ(log, std::vector<std::string>());
        EngineObject::DestroyImmediate(canvas);
        HyperText::SetResourceLoader(nullptr, nullptr);
    }

    void show(const std::string& source) {
        EXPECT_EQ(run("text.hyperText = " + source), "");
        frame();
    }
    static Vector2 letter(int line, int column) {
        return {105.f + 10.f * float(column), 190.f - 20.f * float(line)};
    }
    std::string tapped(int line, int column) {
        tap(letter(line, column));
        return run("return heard()");
    }

    std::vector<ResourceLoadFunc::Completion> loads;
    std::vector<int> released;
    Ref<Texture2D> texture = make<Texture2D>(8, 4);
};

TEST_F(HyperTexts, PropertiesReadBack) {
    EXPECT_EQ(run(eachPair(
                  HyperText::Type, "with(box(canvas, 0, 0, 9, 9), 'HyperText')",
                  {.values = "onClick = text.onClick, ImageYOffsetRatio = -0.125, ImageYOffsetFixed = 0"})),
              "");
    check({
        {"text:set_hyperText(nil) return text.hyperText, text.text", "nil, "},
        {"local old = text.onClick text:set_onClick(nil) return text.onClick ~= old, text.onClick ~= nil",
         "true, true"},
        {"text:OnPointerUp(nil) text:OnPointerDown(nil)", "NullReferenceException", error},
    });
}

TEST_F(HyperTexts, OnlyTheLettersOfALinkClickIt) {
    show("'go to ' .. link('A', 'the far end') .. ' ' .. link('B', 'b') .. '\\n<a href=\"C\">open'");
    const std::tuple<int, int, const char*> taps[]{
        {0, 5, ""}, {0, 6, "A"}, {1, 0, "A"}, {1, 3, "A"}, {1, 6, "A"}, {1, 7, ""}, {1, 8, "B"}, {2, 1, ""},
    };
    for (const auto& [line, column, heard] : taps) EXPECT_EQ(tapped(line, column), heard) << line << column;
    run("text.passNonLinkClick = true");
    EXPECT_EQ(tapped(0, 0), "above");
    EXPECT_EQ(tapped(0, 6), "A");

    show("link('first', 'same')");
    show("link('second', 'same')");
    EXPECT_EQ(tapped(0, 0), "second");
    run("text:AddOmbraEventListener(text.onClick, function() destroy(text.sceneNode) end)");
    EXPECT_EQ(tapped(0, 0), "second");
}

TEST_F(HyperTexts, ALinkIsHitUnderACameraAtAnyScale) {
    Canvas& surface = *canvas->GetComponent<Canvas>();
    Camera* camera = SceneNode::Create()->AddComponent<Camera>();
    camera->transform()->setEulerAngles({10, 70, 5});
    surface.setRenderMode(RenderMode::ScreenSpaceCamera);
    surface.setWorldCamera(camera);
    show("link('A', 'one') .. ' ' .. link('B', 'two three')");
    const RectTransform& text = *canvas->GetComponentInChildren<HyperText>()->rectTransform();
    for (const float scale : {1.0f, 2.5f}) {
        surface.setScaleFactor(scale);
        frame();
        for (const Vector2 offset : {Vector2(25, 50), Vector2(35, 50), Vector2(45, 30)})
            tap(RectTransformUtility::WorldToScreenPoint(
                camera, text.TransformPoint((text.rect().min() + offset).withZ())));
        EXPECT_EQ(run("return heard()"), "A B") << scale;
    }
}

TEST_F(HyperTexts, APressTintsItsLinkUntilItEnds) {
    show("image() .. link('A', 'a') .. image('ff00ff')");
    const char* looks = "return text.text:match('<color.*</color>'), picture(0):expand_get_color(), "
                        "picture(1):expand_get_color()";
    touch(letter(0, 3), TouchPhase::Began);
    EXPECT_EQ(run(looks), "<color=blue>\fa\f</color>, 1, 0.5, 0, 0.5, 1");
    touch(letter(0, 3), TouchPhase::Ended);
    EXPECT_EQ(run(looks), "nil, 1, 1, 0, 1, 1");
    EXPECT_EQ(run("return heard()"), "A");
    EXPECT_EQ(loads.size(), 2u);

    touch(letter(0, 3), TouchPhase::Began);
    run("text.hyperText = link('other', 'a new message')");
    touch(letter(0, 3), TouchPhase::Ended);
    EXPECT_EQ(run("return heard(), text.text"), ", \fa new message\f");
}

TEST_F(HyperTexts, PicturesStandOnTheirQuadsAndHideWhenCutOff) {
    show("'ab' .. image() .. '\\n\\nx' .. image() .. '\\n' .. image()");
    check({
        {"return rounded(picture(0).transform:expand_get_position())", "120, 178, 0"}, // 2.5 lower, to even
        {"return rounded(picture(1).transform:expand_get_position())", "110, 138, 0"},
        {"return picture(0).name, picture(0).transform:expand_get_sizeDelta()", "HyperImage, 30, 10"},
        {"return picture(1).sceneNode.activeSelf, picture(2).sceneNode.activeSelf", "true, false"},
    });
    const auto corners = canvas->GetComponentInChildren<HyperText>()->canvasRenderer()->mesh->vertices();
    EXPECT_EQ(corners.at(8 + 4), corners.at(8 + 4 + 2)); // behind two letters and the placeholder

    run("text.verticalOverflow = 1 Canvas.ForceUpdateCanvases()");
    EXPECT_EQ(run("return picture(2).sceneNode.activeSelf"), "false");
    frame();
    EXPECT_EQ(run("return picture(2).sceneNode.activeSelf"), "true");

    run("first = picture(0)");
    show("image()");
    EXPECT_EQ(run("return text.transform.childCount, picture(0) == first"), "1, true");
    run("copy = text.sceneNode:Instantiate() copy:GetComponent('HyperText').hyperText = image('0000ff')");
    EXPECT_EQ(run("return copy.transform.childCount, (picture(0, copy):expand_get_color()), "
                  "(first:expand_get_color())"),
              "1, 0, 1");
    run("destroy(copy)");
}

TEST_F(HyperTexts, OnlyThePresentTextGetsItsPicturesAndAllAreReleasedAtTheEnd) {
    show("image()");
    show("'new' .. image()");
    show("'new' .. image()");
    ASSERT_EQ(loads.size(), 2u);
    loads[0](1, texture.get());
    EXPECT_EQ(run("return picture(0).sprite"), "nil");
    loads[1](2, texture.get());
    EXPECT_EQ(run("made = picture(0).sprite return made.rect.width"), "8");

    const Ref<SceneNode> faces = SceneNode::CreateTemplate();
    const Ref<Sprite> smile = Sprite::Create(texture.get(), {0, 0, 2, 2}, {});
    faces->AddComponent<SpriteList>()->setSprites({{{"cry", nullptr}}, {{"smile", smile}}});
    show(R"('<sprite path="p" prefix="sm" fps=8 width=9 height=9 color=#0 />')");
    check({{"return made.rect", "destroyed", error}});
    loads[2](3, faces.get());
    EXPECT_EQ(run("return picture(0).sprite.rect.width"), "2");
    show("image()");
    loads[3](-1, nullptr);
    frame();
    EXPECT_EQ(run("return picture(0).sprite"), "nil");

    show("'last' .. image()");
    EXPECT_TRUE(released.empty());
    run("destroy(text)");
    loads[4](5, texture.get());
    EXPECT_EQ(released, (std::vector{1, 2, 3, 4, 5}));
}

TEST_F(HyperTexts, ItsPicturesAreClonesOfTheTemplate) {
    run("template = with(box(canvas, 0, 0, 9, 9), 'CanvasGroup').sceneNode "
        "HyperText.SetRectTemplate(template)");
    show("image()");
    EXPECT_EQ(run("return picture(0).name, picture(0):GetComponent('CanvasGroup') ~= nil"),
              "HyperImage, true");
    run("destroy(template)");
    show("image() .. image()");
    EXPECT_EQ(run("return picture(1).name, picture(1):GetComponent('CanvasGroup')"), "HyperImage, nil");
}

TEST_F(HyperTexts, OneFromABundleShowsItsSourceOnceItIsCloned) {
    const TestBundle bundle(R"(<bundle name="chat"><asset class="SceneNode">
        <component class="HyperText" m_HyperText='&lt;image path="p" width=5 height=5 color=#0 />!'/>
      </asset></bundle>)",
                            {&HyperText::Type});
    EXPECT_TRUE(loads.empty());
    SceneNode* copy = bundle.clone();
    EXPECT_EQ(copy->GetComponent<HyperText>()->text(), "\f<quad size=6 width=0.8333333 />!");
    EXPECT_EQ(loads.size(), 1u);
    EngineObject::DestroyImmediate(copy);
}

TEST_F(HyperTexts, BadInputHarmsNothing) {
    show("link('A', 'good')");
    check({
        {"text.hyperText = image() .. image('nope')", "FormatException: 'nope'", error},
        {"return text.hyperText == link('A', 'good'), text.text, text.transform.childCount",
         "true, \fgood\f, 0"},
    });
    EXPECT_EQ(tapped(0, 0), "A");
    show("'\\f\\255\\237\\160\\128\\f\\n' .. link('B', 'b')");
    EXPECT_EQ(tapped(1, 0), "B");

    run("HyperText.SetResourceLoader(nil, nil) HyperText.SetRectTemplate(above.sceneNode)");
    for (const char* size : {"0", "-20", "2000000000", "x"})
        show(fmt::format("'<image path=\"\" width={0} height={0} color=#0 />' .. image()", size));
    EXPECT_TRUE(loads.empty());
    show("link('A', 'a'):rep(100000)");
    show("('<image path=\"'):rep(100000)");
}

// 100 x 140: seven lines of ten letters.
struct Typesetting : TextScripts {
    Typesetting() {
        *bundle.find<Font>("font") = *font;
        SceneNode* node = bundle.clone();
        node->transform()->SetParent(canvas->transform(), false);
        give("page", node->GetComponent<TextTypesetting>());
        EXPECT_EQ(run(R"(
            function child(index) return page.transform:GetChild(index) end
            function grid(index) return child(index):GetComponent('Text') end
            function grids() return (grid(0).text .. '|' .. grid(1).text .. '|' .. grid(2).text):gsub('\v', '/'), page.RemainingText end
            function place(part) -- from the upper left corner of its parent
                local x, y, width, height = part:expand_get_rect()
                local left, bottom, _, whole = part.parent:expand_get_rect()
                local at = part.localPosition
                return rounded(at.x + x - left, bottom + whole - (at.y + y + height) + 0.001, width, height)
            end)"),
                  "");
    }

    const TestBundle bundle{R"(<bundle name="book">
        <asset class="SceneNode">
          <component class="RectTransform" sizeDelta="100 140"/>
          <component class="TextTypesetting" m_Color="1 0 0 1"><m_FontData m_Font="font" m_FontSize="20"/></component>
        </asset>
        <asset class="Font" as="font"/>
      </bundle>)",
                            {&RectTransform::Type, &TextTypesetting::Type, &Font::Type}};
};

TEST_F(Typesetting, FillsThreeGridsBesideItsPictures) {
    check({
        {"return page.text, page.RemainingText, page.WrapCharCount, page.canvas.name", ", nil, 0, canvas"},
        {"page.text = 'a😀' return page.WrapCharCount, grids()", "3, a😀||, "},
        {"return grid(2).fontSize, grid(2):expand_get_color()", "20, 1, 0, 0, 1"},
        {"page.text = ('%d '):rep(9):format(1111, 2222, 3333, 4444, 5555, 6666, 7777, 8888, 9999) .. "
         "'\\na\\nb' "
         "return grids()",
         "1111 2222 /3333 4444 |5555 6666 /7777 8888 |9999 \na, b"},
        {"return place(child(2))", "0, 80, 100, 40"},

        {"page:AddImageInfo{attach_left = 1, end_grid = '1', width = 60, offset_left = 1, offset_down = 2, "
         "offset_right = 3, offset_up = 4} page:AddImageInfo{start_grid = 2, end_grid = 2, width = 99.5} "
         "page.text = 'aaaabbbbccccddddeeee' return grids()",
         "aaaa/bbbb|cccc/dddd|, eeee"},
        {"return place(child(1))", "60, 40, 40, 40"},
        {"return place(child(3))", "0, 0, 60, 93.33"},
        {"return place(child(3):GetChild(0))", "1, 4, 56, 87.33"},
        {"return place(child(4))", "0.5, 93.33, 99.5, 46.67"},
        {"local info = page.ImageInfoList[2] raw = info:_Get_('rawImage') "
         "return #page.ImageInfoList, info:_Get_('attachLeft'):ToString(), info:_Get_('imagePath'), "
         "raw.raycastTarget",
         "2, False, nil, false"},

        {"page:ClearImageInfo() return #page.ImageInfoList, raw.enabled", "0, false"},
        {"page:AddImageInfo{width = 50} page:AddImageInfo{end_grid = 3} page.text = 'x'", "grid 3", error},
        {"return page.text, page.WrapCharCount, place(child(1))", "x, 16, 60, 40, 40, 40"},
        {"page:AddImageInfo(nil)", "table expected", error},
        {"page:ClearImageInfo() destroy(child(0).sceneNode) page:set_text(nil) "
         "return page.text, page.RemainingText, page.transform.childCount",
         "nil, , 5"},
    });
    frame();
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(Typesetting, EveryScaleKeepsEveryLine) {
    for (int percent = 50; percent < 250; ++percent) {
        canvas->GetComponent<Canvas>()->setScaleFactor(float(percent) / 100);
        const float line = std::floor(20 * (float(percent) / 100)) / (float(percent) / 100);
        EXPECT_EQ(run(fmt::format("page.transform:expand_set_sizeDelta(100, {}) page.text = ('a\\n'):rep(40) "
                                  "return page.WrapCharCount",
                                  21 * line)),
                  "42")
            << percent;
    }
}

TEST_F(Typesetting, WithoutAFontOrASizeNothingBreaks) {
    check({
        {"for _, size in ipairs{0, -50, 1/0, 0/0, 1e30} do page.transform:expand_set_sizeDelta(size, size) "
         "page.text = 'some words' end",
         ""},
        {"page = with(box(canvas, 0, 0, 100, 140), 'TextTypesetting') page.text = 'words' "
         "return page.WrapCharCount, page.RemainingText, place(child(2))",
         "0, words, 0, 0, 100, 0"},
    });
}

} // namespace
