#include "util/Exceptions.h"
#include "util/image/ImageCodec.h"

#include <cstdio> // the library's header needs it first

#include <jpeglib.h>

#include <jerror.h>

namespace ImageCodec {

namespace {

// The library lets go of everything when its structure is destroyed, so an exception may pass through it.
[[noreturn]] void fail(j_common_ptr job) {
    char why[JMSG_LENGTH_MAX];
    job->err->format_message(job, why);
    throw FormatException(std::string("JPEG: ") + why);
}

// The library only warns of pixels that are missing, and makes them grey.
void warn(j_common_ptr job, int) {
    if (job->err->msg_code == JWRN_HIT_MARKER) fail(job);
}

// A scan of a few bytes can still go over the whole picture.
void checkScans(j_common_ptr job) {
    constexpr int mostScans = 100;
    if (reinterpret_cast<j_decompress_ptr>(job)->input_scan_number > mostScans)
        throw FormatException("JPEG: it has too many scans");
}

template <class State> struct Job : State {
    Job() : State{} {
        this->err = jpeg_std_error(&errors);
        errors.error_exit = fail;
        errors.emit_message = warn;
    }
    Job(const Job&) = delete;
    ~Job() { jpeg_destroy(reinterpret_cast<j_common_ptr>(static_cast<State*>(this))); }

    jpeg_error_mgr errors;
};

// Where the library writes: bytes that grow as needed.
struct Output : jpeg_destination_mgr {
    Output() : jpeg_destination_mgr{nullptr, 0, [](j_compress_ptr job) { grow(job); }, grow, trim} {}

    static boolean grow(j_compress_ptr job) {
        Output& output = *static_cast<Output*>(job->dest);
        const std::size_t used = output.bytes.size();
        output.free_in_buffer = std::max<std::size_t>(used, 4096);
        output.bytes.resize(used + output.free_in_buffer);
        output.next_output_byte = &output.bytes[used];
        return TRUE;
    }
    static void trim(j_compress_ptr job) {
        Output& output = *static_cast<Output*>(job->dest);
        output.bytes.resize(output.bytes.size() - output.free_in_buffer);
    }

    Bytes bytes;
};

} // namespace

bool isJpeg(Data data) { return data.size() >= 2 && data[0] == 0xff && data[1] == 0xd8; }

Decoded decodeJpeg(Data data) {
    Job<jpeg_decompress_struct> job;
    jpeg_create_decompress(&job);
    jpeg_progress_mgr progress{};
    progress.progress_monitor = checkScans;
    job.progress = &progress;
    jpeg_mem_src(&job, data.data(), data.size());
    jpeg_read_header(&job, TRUE);
    checkImageSize(job.image_width, job.image_height);
    constexpr std::size_t mostPixelsInAByte =
        8 * DCTSIZE2; // a Huffman code has at least a bit for each block, an arithmetic one usually
    const std::size_t pixels = std::size_t{job.image_width} * job.image_height;
    if ((!job.arith_code || pixels > mostUnprovenPixels) && pixels / mostPixelsInAByte > data.size())
        throw FormatException("JPEG: the data ends too early for its size");
    job.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&job);
    ColorImage image(static_cast<int>(job.output_width), static_cast<int>(job.output_height));
    for (int y = image.height; y-- > 0;) {
        auto row = reinterpret_cast<JSAMPROW>(&image.at(0, y));
        jpeg_read_scanlines(&job, &row, 1);
    }
    return {std::move(image)};
}

Bytes encodeJpeg(const ColorImage& image, int quality) {
    if (image.empty()) throw ArgumentException("a picture without pixels cannot be a JPEG");
    Output output;
    Job<jpeg_compress_struct> job;
    jpeg_create_compress(&job);
    job.dest = &output;
    job.image_width = static_cast<JDIMENSION>(image.width);
    job.image_height = static_cast<JDIMENSION>(image.height);
    job.input_components = 4;
    job.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&job);
    jpeg_set_quality(&job, quality, TRUE);
    jpeg_start_compress(&job, TRUE);
    for (int y = image.height; y-- > 0;) {
        auto row = const_cast<JSAMPROW>(&image.at(0, y).r); // only read
        jpeg_write_scanlines(&job, &row, 1);
    }
    jpeg_finish_compress(&job);
    return std::move(output.bytes);
}

} // namespace ImageCodec
