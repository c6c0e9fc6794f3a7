/*
 * Reads and writes PNGs in memory through libpng. A decoder reads the header, chooses the
 * conversions that bring the file's samples into the layout of its pixel type, and then has the
 * rows written straight into the raster. Encoding goes the other way, with pixel type, bit depth
 * and colour type chosen to match. Errors of the library become exceptions, and the structures are
 * freed by destructors.
 */
#include "util/Exceptions.h"
#include "util/image/ImageCodec.h"

#include <png.h>

#include <bit>
#include <new>

namespace ImageCodec {

namespace {

// The library lets go of everything when its structure is destroyed, so an exception may pass through it.
[[noreturn]] void fail(png_structp, const char* why) { throw FormatException(std::string("PNG: ") + why); }
// Replaces the library's own handler, which would print the warnings.
void ignore(png_structp, const char*) {}

// PNG stores the high byte of a 16-bit sample first.
constexpr bool swapsBytes = std::endian::native == std::endian::little;

class Reader {
public:
    explicit Reader(Data data) : m_rest(data) {}
    Reader(const Reader&) = delete;
    ~Reader() { png_destroy_read_struct(&png, &info, nullptr); }

    void readHeader() {
        // Without png there is no info either, so this one check covers both.
        if (!info) throw std::bad_alloc();
        png_set_read_fn(png, &m_rest, take);
        // Has to precede reading the info, which is when these chunks come. Transparency (tRNS) is
        // not affected, and decodePng relies on that.
        png_set_keep_unknown_chunks(png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1); // texts, profiles, gamma
        png_read_info(png, info);
        checkImageSize(png_get_image_width(png, info), png_get_image_height(png, info));
        constexpr std::size_t bestPacking = 1032; // of its compression: so few bytes can't hold more
        // The row size is still that of the file, before any conversion. For 1000 x 1000 pixels of
        // 4 bytes, at least 3875 bytes must be left.
        if (png_get_rowbytes(png, info) * png_get_image_height(png, info) / bestPacking > m_rest.size())
            fail(png, "the data ends too early for its size");
        // Turns palettes into colours, samples below 8 bits into whole bytes, and tRNS into an
        // alpha channel.
        png_set_expand(png);
    }

    // The caller must have set its conversions by now, and they must yield exactly the bytes of a
    // Pixel. An interlaced file takes several passes over the same rows, each adding its own
    // pixels. The file's top row comes first, hence y counts down.
    template <class Pixel> Raster<Pixel> readPixels() {
        const int passes = png_set_interlace_handling(png);
        png_read_update_info(png, info);
        Raster<Pixel> image(static_cast<int>(png_get_image_width(png, info)),
                            static_cast<int>(png_get_image_height(png, info)));
        for (int pass = 0; pass < passes; ++pass)
            for (int y = image.height; y-- > 0;)
                png_read_row(png, reinterpret_cast<png_bytep>(&image.at(0, y)), nullptr);
        return image;
    }

    // Tells of the file's own colour type only until readPixels, which updates the info to the
    // converted one.
    bool has(int colorMask) const { return png_get_color_type(png, info) & colorMask; }

    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore);
    png_infop info = png_create_info_struct(png);

private:
    static void take(png_structp png, png_bytep to, std::size_t count) {
        Data& rest = *static_cast<Data*>(png_get_io_ptr(png));
        // The library counts on getting all the bytes it asked for, so a shorter rest can't be
        // handed over.
        if (count > rest.size()) fail(png, "the data ends too early");
        std::copy_n(rest.begin(), count, to);
        rest = rest.subspan(count);
    }

    Data m_rest;
};

struct Writer {
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore);
    png_infop info = png_create_info_struct(png);
    ~Writer() { png_destroy_write_struct(&png, &info); }
};

void append(png_structp png, png_bytep from, std::size_t count) {
    Bytes& bytes = *static_cast<Bytes*>(png_get_io_ptr(png));
    bytes.insert(bytes.end(), from, from + count);
}

// The bits and colour type must describe a Pixel as it lies in memory, except that for RGB the
// fourth byte is skipped.
template <class Pixel> Bytes encode(const Raster<Pixel>& image, int bits, int colorType) {
    if (image.empty()) throw ArgumentException("a picture without pixels cannot be a PNG");
    Bytes bytes;
    // The reference keeps the Writer alive to the end of the function, so it is destroyed on a
    // return as on an exception, and before the bytes it writes to.
    const auto& [png, info] = Writer{};
    if (!info) throw std::bad_alloc();
    png_set_write_fn(png, &bytes, append, [](png_structp) {});
    png_set_IHDR(png, info, static_cast<png_uint_32>(image.width), static_cast<png_uint_32>(image.height),
                 bits, colorType, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png, info);
    // These two go by the colour type and bit depth that writing the info has set, so they must
    // follow it. Swapping leaves 8-bit samples alone.
    if (colorType == PNG_COLOR_TYPE_RGB) png_set_filler(png, 0, PNG_FILLER_AFTER);
    if (swapsBytes) png_set_swap(png);
    for (int y = image.height; y-- > 0;)
        png_write_row(png, reinterpret_cast<png_const_bytep>(&image.at(0, y)));
    png_write_end(png, nullptr);
    return bytes;
}

} // namespace

// The length comes first, because the comparison reads 8 bytes.
bool isPng(Data data) { return data.size() >= 8 && png_sig_cmp(data.data(), 0, 8) == 0; }

Decoded decodePng(Data data) {
    Reader reader(data);
    reader.readHeader();
    // Asked before readPixels, after which the info would show the alpha that is added to every
    // file here.
    const bool hasAlpha =
        reader.has(PNG_COLOR_MASK_ALPHA) || png_get_valid(reader.png, reader.info, PNG_INFO_tRNS);
    png_set_scale_16(reader.png);
    png_set_gray_to_rgb(reader.png);
    // Opaque, and only for pixels that have no alpha yet, so that all end up with four bytes.
    png_set_add_alpha(reader.png, 0xffff, PNG_FILLER_AFTER);
    return {reader.readPixels<OmbraEngine::Color32>(), hasAlpha};
}

GreyImage decodeGreyPng(Data data) {
    Reader reader(data);
    reader.readHeader();
    png_set_expand_16(reader.png);
    png_set_strip_alpha(reader.png);
    // Palette files count as coloured too. The negative weights choose the library's default ones.
    if (reader.has(PNG_COLOR_MASK_COLOR)) png_set_rgb_to_gray(reader.png, PNG_ERROR_ACTION_NONE, -1, -1);
    // Matters for samples that had 16 bits in the file. Those of 8 bits are widened by repeating
    // the byte, 200 to 51400, and read the same either way.
    if (swapsBytes) png_set_swap(reader.png);
    return reader.readPixels<std::uint16_t>();
}

Bytes encodePng(const ColorImage& image, bool withAlpha) {
    return encode(image, 8, withAlpha ? PNG_COLOR_TYPE_RGBA : PNG_COLOR_TYPE_RGB);
}

Bytes encodePng(const GreyImage& image) { return encode(image, 16, PNG_COLOR_TYPE_GRAY); }

} // namespace ImageCodec
