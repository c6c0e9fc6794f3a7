/*
 * Checks a parser that replaces link and picture tags by \f placeholders and leaves all other
 * markup in the text. Links and pictures are listed beside the text and point back into it by the
 * number of their placeholder. Malformed tags stay as text, bad colours throw, and long runs of
 * unclosed tags must still be read quickly.
 */
#include "util/text/HyperMarkup.h"

#include "util/Exceptions.h"

#include <gtest/gtest.h>

namespace {

TEST(HyperMarkup, TagsLeavePlaceholdersAndAllElseStays) {
    // A null second string means the text stays as it was. The quad's size is the height times
    // 1.2, rounded up, and its width is the picture's width divided by that: 21 gives 25.2, so 26,
    // and 26 / 26 = 1. Numbers such as 1.5 or 9999999999 count as 0. A \f in the source is
    // dropped, as it would pass for a placeholder.
    const std::pair<const char*, const char*> cases[]{
        {"<b>no</b> <quad size=3 /> links <", nullptr},
        {"a<a href=\"x\">b</a>c", "a\fb\fc"},
        {"</a>a<a href=\"\">b</a></a>", "a\fb\f"},
        {"<<a href=\"<a>\">", "<\f"},
        {"a\fb<a href=\"x\">\f</a>", "ab\f\f"},
        {"<image path=\"x\" width=20 height=20 color=#ff0000 />", "\f<quad size=24 width=0.8333333 />"},
        {"<sprite path=\"x\" prefix=\"p\" fps=8 width=+26 height=21 color=#0 />",
         "\f<quad w=26 size=26 width=1 />"},
        {"<image path=\"x\" width=9 height=1.5 color=#0 />", "\f<quad size=0 width=0 />"},
        {"<image path=\"x\" width=9999999999 height=2147483647 color=#0 />",
         "\f<quad size=2576980377 width=0 />"},
        {"<a  href=\"x\"> <a href=\"x\" > <A href=\"x\"> <\fa href=\"x\">",
         "<a  href=\"x\"> <a href=\"x\" > <A href=\"x\"> <a href=\"x\">"},
        {"<image path=\"x\" height=20 width=20 color=#0 />", nullptr},
        {"<image path=\"x\" width=20 height=20 color=#0/>", nullptr},
    };
    for (const auto& [source, shown] : cases) EXPECT_EQ(HyperMarkup(source).text(), shown ? shown : source);
}

TEST(HyperMarkup, LinksAndPicturesKnowTheirPlaceholders) {
    const std::string picture =
        "<sprite path=\"a\"b\" prefix=\"p\" fps=8 width=3 height=5 color=#AA112233 />";
    // Placeholders count from 0: picture, two openings, one closing, picture. The last picture
    // names link 1, the latest one opened before it, although that is closed by then.
    const HyperMarkup markup(picture + "<a href=\"open\"><a href=\"道\">x</a>" + picture);
    ASSERT_EQ(markup.links().size(), 2u);
    EXPECT_EQ(markup.links()[0].closing, std::nullopt);
    const auto& [href, opening, closing] = markup.links()[1];
    EXPECT_EQ(std::tuple(href, opening, closing), std::tuple("道", 2u, 3u));
    EXPECT_EQ(markup.pictures().at(0).link, std::nullopt);
    const auto& [path, prefix, fps, width, height, rgb, link, placeholder] = markup.pictures().at(1);
    EXPECT_EQ(std::tuple(path, prefix, fps, width, height, rgb, link, placeholder),
              std::tuple("a\"b", "p", 8, 3, 5, 0x112233u, 1u, 4u));

    const HyperMarkup two("<a href=\"1\">a</a><a href=\"2\">b</a>c");
    EXPECT_EQ(two.textWithColoredLink(1, "red"), "\fa\f<color=red>\fb\f</color>c");
    EXPECT_EQ(two.textWithColoredLink(1, ""), two.text());

    // A colour must be bare hexadecimal digits that fit 32 bits, so a sign, a prefix or nine
    // digits throw.
    for (const std::string color : {"", "red", "0x12", "-1", "+1", "123456789"})
        EXPECT_THROW(HyperMarkup("<image path=\"\" width=1 height=1 color=#" + color + " />"),
                     FormatException)
            << color;
}

// If each of them searched the rest of the text, this would take minutes.
TEST(HyperMarkup, TagsThatNeverCloseAreReadOnce) {
    for (const char* tag : {"<", "<a href=\"", "<image path=\"x", "<sprite path=\"x\" prefix=\"y"})
        for (const char* end : {"", "\" width=1 height="}) {
            std::string source;
            for (int i = 0; i < 100'000; ++i) source += tag;
            source += end;
            // Comparing inside EXPECT_TRUE keeps these huge strings out of a failure message.
            EXPECT_TRUE(HyperMarkup(source).text() == source) << tag;
        }
}

} // namespace
