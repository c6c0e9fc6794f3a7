#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The source of a hyper text, read: its links, its pictures, and the rich text that is shown for it. There
// each of their tags has left a placeholder, U+000C, and a picture also a quad that keeps its room.
//
//     <a href="item:7">a link</a>
//     <image path="icons/7.ombext" width=20 height=20 color=#ffffff />
//     <sprite path="faces.ombext" prefix="smile" fps=8 width=20 height=20 color=#ffffff />
//
// A tag that departs from these forms by as much as a blank is text.
class HyperMarkup {
public:
    HyperMarkup() = default;
    explicit HyperMarkup(std::string_view source); // throws FormatException for a colour that is none

    // Placeholders are known by their number among all of the text.
    struct Link {
        std::string href;
        std::size_t opening = 0;
        std::optional<std::size_t> closing;
    };
    struct Picture {
        std::string path, prefix;
        std::int32_t fps = 0, width = 0, height = 0;
        std::uint32_t rgb = 0;
        std::optional<std::size_t> link; // the last one that began before it, even if that has ended
        std::size_t placeholder = 0;
    };
    const std::vector<Link>& links() const { return m_links; }
    const std::vector<Picture>& pictures() const { return m_pictures; }

    const std::string& text() const { return m_text; }
    std::string textWithColoredLink(std::size_t link, std::string_view colorCode) const;

private:
    void addText(std::string_view text);
    std::size_t addPlaceholder();
    void closeLink();
    void addPicture(Picture picture, bool isAnimated);

    std::string m_text;
    std::vector<std::size_t> m_placeholders; // where they stand in it
    std::vector<Link> m_links;
    std::vector<Picture> m_pictures;
};
