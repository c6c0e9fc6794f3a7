/*
 * Checks fonts and the text generator built on them, from glyph widths to finished quads. A font
 * gives advances at once, while places in its texture must be requested and get their ink in a
 * later paint step; a full texture is packed anew and its listeners are told. The generator turns
 * each UTF-16 unit of a text into a character record and four vertices, grouped into lines. A
 * fixed-width font gives the layout tests round numbers, and the built-in one gives real shapes.
 */
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "engine/text/FontFiles.h"
#include "engine/text/TextGenerator.h"
#include "tests/support/Bundle.h"
#include "tests/support/FixedFont.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

struct Fonts : testing::Test {
    int side() { return fixed->material()->mainTexture()->width(); }
    static std::u16string ideographs(int first, int count) {
        std::u16string text;
        while (count-- > 0) text += char16_t(0x4E00 + first++);
        return text;
    }

    Engine engine;
    Font* fixed = addFixedFont();
};

TEST_F(Fonts, TheBuiltInOneHasTrueWidths) {
    Font::addBuiltIn();
    Font& arial = *engine.resources.Load<Font>("Arial");
    const auto advance = [&](char32_t c, int size = 100) {
        return arial.advance(c, size, FontStyle::Normal);
    };
    EXPECT_EQ(advance('i'), 22);
    EXPECT_EQ(advance('W'), 94);
    EXPECT_EQ(advance(U'中'), 100);
    EXPECT_EQ(arial.advance('W', 100, FontStyle::BoldAndItalic), 95);
    EXPECT_EQ(arial.lineHeight(14), 16);
    EXPECT_EQ(advance('W', 2000000000), advance('W', 1000));
    EXPECT_EQ(advance('W', -5), 0);

    EXPECT_GT(advance(U'😀'), 0);
    for (const char32_t none : {U'\0', U'\r', U'\u200D', U'\uFE0F'})
        EXPECT_EQ(arial.advance(none, 100, FontStyle::Bold), 0);
    EXPECT_TRUE(arial.HasCharacter(U'中'));
    EXPECT_FALSE(arial.HasCharacter(0));
    EXPECT_FALSE(arial.HasCharacter(U'😀'));
    EXPECT_LT(arial.glyph('g', 100).bottom, -10);
    EXPECT_EQ(arial.glyph(' ', 100).width, 0);
}

TEST_F(Fonts, TheyComeFromBundles) {
    std::string errors;
    const auto heard = Log::received().add([&](const LogEntry& entry) { errors += entry.text; });
    const std::span file = FontFiles::standard();
    const TestBundle bundle(R"(<bundle name="fonts">
                                 <asset class="Font" file="sans.ttf" fontSize="100" dynamic="0"/>
                                 <asset class="Font" file="notes.txt"/>
                               </bundle>)",
                            {&Font::Type},
                            {{"sans.ttf", {file.begin(), file.end()}}, {"notes.txt", "Hello"}});
    Log::received().remove(heard);
    // A font with dynamic="0" keeps the size it was loaded with: asking for 12 yields 94, the
    // width of W at 100.
    EXPECT_EQ(bundle.asset<Font>()->advance('W', 12, FontStyle::Normal), 94);
    EXPECT_FALSE(bundle.asset<Font>()->HasCharacter(U'中'));
    EXPECT_NE(errors.find("no font with outlines (\"notes.txt\")"), errors.npos) << errors;
}

TEST_F(Fonts, ADestroyedOneLetsGoOfItsFileAlsoUnderATextThatIsBeingLaidOut) {
    const auto face = std::make_shared<FixedTypeface>();
    const TextGenerationSettings settings{.font = make<Font>(face),
                                          .fontSize = 20,
                                          .verticalOverflow = VerticalWrapMode::Overflow,
                                          .horizontalOverflow = HorizontalWrapMode::Overflow};
    const Weak<Material> material = settings.font->material();
    const auto destroyed =
        settings.font->textureRebuilt.add([&] { EngineObject::DestroyImmediate(settings.font.get()); });
    TextGenerator text;
    // So many different glyphs outgrow the first texture, and the listener destroys the font in
    // the middle of Populate. The text is finished all the same, with 400 records and one for the
    // end.
    text.Populate(ideographs(0, 400), settings);
    settings.font->textureRebuilt.remove(destroyed);
    EXPECT_EQ(text.characters.size(), 401u);
    // settings.font still holds the shell, so this and the expired material show that destruction
    // itself released both.
    EXPECT_EQ(face.use_count(), 1);
    EXPECT_FALSE(material);
}

TEST_F(Fonts, AFullTextureIsPackedAnewAndGrowsOnlyForWhatIsInUse) {
    int rebuilds = 0;
    fixed->textureRebuilt.add([&] { ++rebuilds; });
    fixed->request(ideographs(0, 20), 50, {}); // 25 fit
    EXPECT_EQ(std::pair(rebuilds, side()), std::pair(0, 256));

    // After a step, glyphs that are not asked for again may lose their place. 20 + 10 exceeds the
    // 25 that fit, so packing anew with the new 10 is enough and the side stays 256.
    engine.Step(0.02f);
    fixed->request(ideographs(20, 10), 50, {});
    EXPECT_EQ(std::pair(rebuilds, side()), std::pair(1, 256));
    EXPECT_TRUE(fixed->glyph(0x4E00, 50).needsPlace());

    // Now all 30 are wanted in the same frame, more than 5 by 5 places of 50 pixels, so the
    // texture has to grow.
    fixed->request(ideographs(0, 20), 50, {});
    EXPECT_EQ(std::pair(rebuilds, side()), std::pair(2, 512));
    for (int i = 0; i < 30; ++i) {
        const Rect uv = fixed->glyph(0x4E00 + i, 50).uv;
        EXPECT_EQ(uv.width * 512, 50);
        EXPECT_LE(std::max(uv.xMax(), uv.yMax()), 1);
        for (int other = 0; other < i; ++other)
            EXPECT_FALSE(uv.overlaps(fixed->glyph(0x4E00 + other, 50).uv));
    }

    // The side stops at 2048, room for at most 2 by 2 glyphs of this size. Later ones get no place
    // and cause no further rebuild, but still have their advance.
    for (int i = 0; i < 20; ++i) fixed->request(ideographs(i, 1), 1000, {});
    EXPECT_EQ(std::pair(rebuilds, side()), std::pair(3, 2048));
    EXPECT_TRUE(fixed->glyph(0x4E13, 1000).needsPlace());
    EXPECT_EQ(fixed->advance(0x4E13, 1000, {}), 1000);
}

TEST_F(Fonts, ATextureShowsItsGlyphsOnceItIsPainted) {
    Font::addBuiltIn();
    Font& arial = *engine.resources.Load<Font>("Arial");
    arial.request(u"L中", 100, FontStyle::Bold);
    const ColorImage& image = arial.material()->mainTexture()->image();
    const auto ink = [&](char32_t character, float x, float y) { // 0 to 1 in the glyph's box
        const Rect uv = arial.glyph(character, 100).uv;
        return int(image.at(int((uv.x + x * uv.width) * 256), int((uv.y + y * uv.height) * 256)).a);
    };
    EXPECT_EQ(ink('L', 0.1f, 0.5f), 0);
    arial.paintTexture();
    EXPECT_EQ(ink('L', 0.1f, 0.9f), 255);
    EXPECT_EQ(ink('L', 0.9f, 0.05f), 255);
    EXPECT_EQ(ink('L', 0.9f, 0.9f), 0);
    EXPECT_GT(ink(U'中', 0.5f, 0.5f), 100);
}

struct Generator : Fonts {
    // Each line as start:left,top/height.
    std::string linesOf(std::u16string_view text) {
        EXPECT_TRUE(generator.Populate(text, settings));
        EXPECT_EQ(generator.verts.size(), 4 * generator.characters.size());
        std::string result;
        // Adding 0 turns a negative zero into plain zero; it would print as -0 otherwise.
        for (const UILineInfo& line : generator.lines)
            result += fmt::format("{}:{},{}/{} ", line.startCharIdx,
                                  generator.characters[line.startCharIdx].cursorPos.x + 0, line.topY + 0,
                                  line.height);
        return result;
    }
    Rect boxOf(int unit) const {
        const Vector3 topLeft = generator.verts[4 * unit].position,
                      other = generator.verts[4 * unit + 2].position;
        return Rect::fromMinMax({topLeft.x, other.y}, {other.x, topLeft.y});
    }

    TextGenerator generator;
    // The pivot puts the origin at the upper left, so lines run down into negative y. A Latin
    // letter is half as wide as its size, here 10.
    TextGenerationSettings settings{.font = fixed,
                                    .color = Color::white(),
                                    .fontSize = 20,
                                    .richText = true,
                                    .generationExtents{100, 100},
                                    .pivot{0, 1}};
};

TEST_F(Generator, LinesHaveTheirPlaces) {
    EXPECT_EQ(linesOf(u""), "0:0,0/20 ");
    EXPECT_EQ(linesOf(u"a\n"), "0:0,0/20 2:0,-20/20 ");
    // A line is as high as its tallest letter, 40. Tags count as units too: the break is unit 18,
    // so the next line starts at 19.
    EXPECT_EQ(linesOf(u"a<size=40>b</size>\n<size=10>c</size>"), "0:0,0/40 19:0,-40/10 ");
    EXPECT_EQ(linesOf(u"abcdefg <size=40>hi</size>"), "0:0,0/20 17:0,-20/40 ");

    settings.textAnchor = TextAnchor::LowerRight;
    settings.lineSpacing = 1.5f;
    // The space at the wrap is left out of the width, 100 - 70 = 30, while the one ending the text
    // counts, 100 - 50 = 50. With 10 of leading between them the lines take 20 + 10 + 20 = 50, so
    // the first begins at -50 and the next at -80.
    EXPECT_EQ(linesOf(u"abcdefg hijk "), "0:30,-50/20 8:50,-80/20 ");
    EXPECT_EQ(std::pair(generator.lines[0].leading, generator.lines[1].leading), std::pair(10.0f, 0.0f));

    settings.textAnchor = TextAnchor::MiddleCenter;
    settings.pivot = {0.5f, 0.5f};
    settings.scaleFactor = 2;
    // Scaled letters are 20 by 40, so the pair fills 40 by 40 around the centre. The extents are
    // scaled too, to 200 by 200, until updateBounds narrows them to the text.
    EXPECT_EQ(linesOf(u"ab"), "0:-20,20/40 ");
    EXPECT_EQ(generator.rectExtents, (Rect{-100, -100, 200, 200}));
    settings.updateBounds = true;
    linesOf(u"ab");
    EXPECT_EQ(generator.rectExtents, (Rect{-20, -20, 40, 40}));
}

TEST_F(Generator, EachUnitHasARecordAndAQuad) {
    const std::u16string_view text =
        u"a 😀\r<quad size=30 width=0.5 /><color=#ff000080><material><</material></color>"
        u"<color=blue>b</color><color=#zzzzzz>c</color>";
    linesOf(text);
    ASSERT_EQ(generator.characters.size(), text.size() + 1);
    const int escaped = int(text.find(u"<<"));
    EXPECT_EQ(boxOf(0), (Rect{0, -30, 10, 20}));
    EXPECT_EQ(boxOf(1), (Rect{10, -15, 0, 0}));
    EXPECT_EQ(boxOf(2), (Rect{20, -30, 20, 20}));
    EXPECT_EQ(boxOf(5), (Rect{40, -30, 15, 30}));
    EXPECT_EQ(boxOf(escaped), (Rect{55, -30, 10, 20}));
    // The escaped sign starts at 55, and three letters of 10 follow from there. The unreadable
    // colour tag is still hidden, and its letter keeps the base white.
    EXPECT_EQ(generator.characters.back().cursorPos.x, 85);
    EXPECT_EQ(generator.verts[4 * escaped].color, (Color32{255, 0, 0, 128}));
    EXPECT_EQ(generator.verts[4 * (text.find(u">b") + 1)].color, (Color32{0, 0, 255, 255}));
    EXPECT_EQ(generator.verts[4 * (text.find(u">c") + 1)].color, (Color32{255, 255, 255, 255}));
}

TEST_F(Generator, WhatDoesNotFitIsDroppedOrShrunk) {
    // Three lines need 60, one more than there is, so the last is dropped: 4 units and the end
    // record make 5.
    settings.generationExtents.y = 59;
    EXPECT_EQ(linesOf(u"a\nb\nc"), "0:0,0/20 2:0,-20/20 ");
    EXPECT_EQ(generator.characters.size(), 5u);
    EXPECT_EQ(linesOf(u"<size=60>a</size>"), "");

    settings.generateOutOfBounds = true;
    EXPECT_EQ(linesOf(u"a\nb\nc"), "0:0,0/20 2:0,-20/20 4:0,-40/20 ");

    settings.resizeTextForBestFit = true;
    settings.resizeTextMaxSize = 40;
    linesOf(u"a\nb\nc");
    // 3 * 19 = 57 fits into 59 and 3 * 20 does not. The preferred height ignores best fit and
    // takes the set size: 3 * 20 = 60.
    EXPECT_EQ(generator.fontSizeUsedForBestFit, 19);
    EXPECT_EQ(TextGenerator::GetPreferredHeight(u"a\nb\nc", settings), 60);

    settings.font = nullptr;
    EXPECT_FALSE(generator.Populate(u"a", settings));
    EXPECT_TRUE(generator.verts.empty());
}

} // namespace
