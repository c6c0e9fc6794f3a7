/*
 * Decodes the first picture of a GIF held in memory. Opening the file hands the library a pointer
 * to the unread bytes, which its read callback shortens as it goes. Records are then read in
 * order: extensions may set the transparent index, and the first picture is drawn onto a canvas
 * that begins transparent. A failed library call or a size that isn't plausible ends in an
 * exception, and the file is closed with its owner.
 */
#include "util/Exceptions.h"
#include "util/image/ImageCodec.h"

#include <gif_lib.h>

#include <memory>

namespace ImageCodec {

namespace {

class GifReader {
public:
    explicit GifReader(Data data) : m_fileSize(data.size()), m_rest(data) {
        int error = 0;
        m_file.reset(DGifOpen(&m_rest, take, &error));
        if (!m_file) refuse(GifErrorString(error));
    }
    // The library keeps a pointer to m_rest, which in a copy would still lead to the old object.
    GifReader(const GifReader&) = delete;

    ColorImage readFirstPicture() {
        checkImageSize(m_file->SWidth, m_file->SHeight);
        if (m_file->SWidth == 0 || m_file->SHeight == 0) refuse("its canvas is empty");
        constexpr std::size_t mostPixelsInAByte = 4096; // more than its compression can pack
        const auto pixels =
            static_cast<std::size_t>(m_file->SWidth) * static_cast<std::size_t>(m_file->SHeight);
        // A canvas of 4096 x 4096, for example, needs a file of at least 4096 bytes. This comes
        // before the canvas is allocated.
        if (pixels > mostUnprovenPixels && pixels > mostPixelsInAByte * m_fileSize)
            refuse("the data ends too early for its size");
        for (GifRecordType record;;) {
            check(DGifGetRecordType(m_file.get(), &record));
            if (record == IMAGE_DESC_RECORD_TYPE) return readPicture();
            if (record != EXTENSION_RECORD_TYPE) refuse("it has no picture");
            readExtension();
        }
    }

private:
    struct Close {
        void operator()(GifFileType* file) const { DGifCloseFile(file, nullptr); }
    };

    static int take(GifFileType* file, GifByteType* to, int wanted) {
        Data& rest = *static_cast<Data*>(file->UserData);
        // Near the end it hands over fewer bytes than wanted, which tells the library that the
        // data has run out.
        const std::size_t count = std::min(rest.size(), static_cast<std::size_t>(wanted));
        std::copy_n(rest.begin(), count, to);
        rest = rest.subspan(count);
        return static_cast<int>(count);
    }
    [[noreturn]] static void refuse(const char* why) {
        // The library has no text for some error codes and gives null for them.
        throw FormatException(std::string("the GIF image is broken: ") + (why ? why : "it can't be read"));
    }
    void check(int result) const {
        if (result == GIF_ERROR) refuse(GifErrorString(m_file->Error));
    }

    // A block begins with its length.
    void readExtension() {
        // The transparent index has to be known before the picture's pixels are read. All blocks
        // are read to the end, even those of no interest, since the next record begins only behind
        // them.
        int kind = 0;
        GifByteType* block = nullptr;
        check(DGifGetExtension(m_file.get(), &kind, &block));
        GraphicsControlBlock control;
        if (kind == GRAPHICS_EXT_FUNC_CODE && block &&
            DGifExtensionToGCB(block[0], block + 1, &control) == GIF_OK)
            m_transparent = control.TransparentColor;
        while (block) check(DGifGetExtensionNext(m_file.get(), &block));
    }

    ColorImage readPicture() {
        check(DGifGetImageDesc(m_file.get()));
        const GifImageDesc& picture = m_file->Image;
        checkImageSize(picture.Width, picture.Height);
        if (picture.Width == 0 || picture.Height == 0) refuse("its picture is empty");

        ColorImage canvas(m_file->SWidth, m_file->SHeight);
        std::vector<GifPixelType> line(static_cast<std::size_t>(picture.Width));
        const auto readRows = [&](int first, int step) {
            for (int row = first; row < picture.Height; row += step) {
                check(DGifGetLine(m_file.get(), line.data(), picture.Width));
                // GIF rows count from the top, those of the canvas from the bottom: with a height
                // of 10 and a top of 2, row 0 lands at y = 7. What sticks out of the canvas is
                // read but not drawn.
                const int y = canvas.height - 1 - picture.Top - row;
                for (int x = picture.Left; const GifPixelType index : line)
                    if (y >= 0 && x < canvas.width) canvas.at(x++, y) = colorOf(index);
            }
        };
        // Interlaced rows come in four passes. For a height of 10 these are 0 and 8, then 4, then
        // 2 and 6, then the odd ones.
        if (picture.Interlace)
            for (const auto& [first, step] : {std::pair{0, 8}, {4, 8}, {2, 4}, {1, 2}}) readRows(first, step);
        else
            readRows(0, 1);
        return canvas;
    }

    OmbraEngine::Color32 colorOf(int index) const {
        // Comes before the palette is looked at, so the transparent index may lie beyond its end.
        // The picture's own palette goes before the shared one.
        if (index == m_transparent) return {};
        const ColorMapObject* palette = m_file->Image.ColorMap ? m_file->Image.ColorMap : m_file->SColorMap;
        if (!palette || index >= palette->ColorCount) refuse("a colour is not in its palette");
        const auto [red, green, blue] = palette->Colors[index];
        return {red, green, blue, 255};
    }

    // The length of the whole file, kept because m_rest shrinks with every read.
    const std::size_t m_fileSize;
    Data m_rest;
    std::unique_ptr<GifFileType, Close> m_file;
    int m_transparent = NO_TRANSPARENT_COLOR;
};

} // namespace

ColorImage decodeGif(Data data) { return GifReader(data).readFirstPicture(); }

} // namespace ImageCodec
