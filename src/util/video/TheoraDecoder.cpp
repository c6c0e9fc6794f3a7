/*
 * Pulls the Theora packets out of an Ogg file and decodes them up to a wanted frame. Bytes become
 * pages, pages become packets, and each packet that is no header counts as one frame. The state
 * tracks the next packet, the frame in the decoder and the key frames met so far; from these a
 * seek decides whether to read on or start over. The headers must be read before any frame, which
 * the constructor sees to.
 */
#include "util/video/TheoraDecoder.h"

#include "util/Exceptions.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

#include <theora/theoradec.h>

// The packets of the file's Theora stream, in their order.
class TheoraDecoder::Packets {
public:
    // The serial number 0 is a placeholder until findStream() sets that of the Theora stream.
    explicit Packets(std::unique_ptr<std::istream> file) : m_file(std::move(file)) {
        ogg_sync_init(&m_sync);
        ogg_stream_init(&m_stream, 0);
    }
    // The Ogg states own memory that the destructor frees, so a copy would free it twice.
    Packets(const Packets&) = delete;
    ~Packets() {
        ogg_stream_clear(&m_stream);
        ogg_sync_clear(&m_sync);
    }

    bool findStream() { // the first pages of all streams come before any other
        // Stops at the first page that doesn't begin a stream, since no further stream can start
        // the search anew there.
        for (ogg_page page; nextPage(page) && ogg_page_bos(&page);) {
            if (!std::string_view(reinterpret_cast<char*>(page.body), page.body_len)
                     .starts_with("\x80theora"))
                continue;
            ogg_stream_reset_serialno(&m_stream, ogg_page_serialno(&page));
            return ogg_stream_pagein(&m_stream, &page) == 0;
        }
        return false;
    }

    bool next(ogg_packet& packet) {
        // 1 is a packet, 0 asks for another page, and a negative result reports a gap, after which
        // the next call goes on behind it.
        for (int found; (found = ogg_stream_packetout(&m_stream, &packet)) != 1;) {
            ogg_page page;
            if (found < 0) continue; // a gap
            if (!nextPage(page)) return false;
            ogg_stream_pagein(&m_stream, &page); // refuses those of other streams
        }
        return true;
    }

    void rewind() {
        // Reading to the end has left the stream in a failed state, in which it would refuse to
        // seek.
        m_file->clear();
        m_file->seekg(0);
        // Both resets drop what is left from the old place. The stream keeps its serial number, so
        // it needn't be found again.
        ogg_sync_reset(&m_sync);
        ogg_stream_reset(&m_stream);
    }

private:
    bool nextPage(ogg_page& page) {
        constexpr long partSize = 16384;
        for (int found; (found = ogg_sync_pageout(&m_sync, &page)) != 1;) {
            if (found < 0) continue; // bytes that are no page
            // A short last read still counts with the bytes it got; only a read of nothing is the
            // end.
            const std::streamsize count = m_file->read(ogg_sync_buffer(&m_sync, partSize), partSize).gcount();
            if (count == 0) return false;
            ogg_sync_wrote(&m_sync, count);
        }
        return true;
    }

    const std::unique_ptr<std::istream> m_file;
    ogg_sync_state m_sync;
    ogg_stream_state m_stream;
};

// Frames are counted by their packets, so the positions that the file claims don't matter.
struct TheoraDecoder::State {
    explicit State(std::unique_ptr<std::istream> file) : packets(std::move(file)) { th_info_init(&info); }
    ~State() { th_decode_free(decoder); }

    void readHeaders() {
        th_comment comment;
        th_comment_init(&comment);
        th_setup_info* setup = nullptr;
        const auto cleanUp = [&](void*) { th_setup_free(setup), th_comment_clear(&comment); };
        // `this` serves only as a pointer that isn't null, as otherwise the deleter wouldn't run.
        // It captures by reference and so frees the setup as it is at the end, on exceptions too.
        const std::unique_ptr<void, decltype(cleanUp)> cleaning(this, cleanUp);

        if (!packets.findStream()) throw FormatException("the file has no Theora stream");
        ogg_packet packet;
        for (int header = 0; header < 3; ++header)
            if (!packets.next(packet) || th_decode_headerin(&info, &comment, &setup, &packet) <= 0)
                throw FormatException("the headers of the Theora stream are damaged");
        checkImageSize(info.frame_width, info.frame_height);
        // An empty picture leaves the decoder null and fails below, so height() can be divided by
        // later.
        if (info.pic_width > 0 && info.pic_height > 0) decoder = th_decode_alloc(&info, setup);
        if (!decoder) throw FormatException("the Theora stream describes no picture that can be decoded");
    }

    // Passes over headers, which turn up again after a rewind. At the end of the file `next`
    // equals the number of frames.
    bool nextFrame(ogg_packet& packet) {
        do {
            if (packets.next(packet)) continue;
            count = next;
            return false;
        } while (th_packet_isheader(&packet));
        // After a rewind the same key frames come by again; the comparison keeps the list
        // ascending and without duplicates.
        if (th_packet_iskeyframe(&packet) == 1 && next > keyFrames.back()) keyFrames.push_back(next);
        ++next;
        return true;
    }

    void rewind() {
        packets.rewind();
        next = 0;
    }

    std::int64_t knownKeyFrameUpTo(std::int64_t frame) const {
        // The list starts with 0 and the frame is raised to at least 0, so there is always an
        // entry before the bound. With {0, 30, 60}, frame 45 gives 30.
        return *(std::ranges::upper_bound(keyFrames, std::max<std::int64_t>(frame, 0)) - 1);
    }

    Packets packets;
    th_info info;
    th_dec_ctx* decoder = nullptr;
    th_ycbcr_buffer picture{};

    std::int64_t next = 0;   // the frame whose packet comes next
    std::int64_t shown = -1; // and the one that the decoder holds
    std::optional<std::int64_t> count;
    std::vector<std::int64_t> keyFrames{0}; // as far as the file has been read
};

TheoraDecoder::TheoraDecoder(std::unique_ptr<std::istream> file)
    : m_state(std::make_unique<State>(std::move(file))) {
    m_state->readHeaders();
    // A first packet that fails to decode still counts as shown, hence the look at the picture's
    // data.
    if (!show(0) || !m_state->picture[0].data) throw FormatException("the Theora stream has no first frame");
}

TheoraDecoder::~TheoraDecoder() = default;

int TheoraDecoder::width() const { return static_cast<int>(m_state->info.pic_width); }
int TheoraDecoder::height() const { return static_cast<int>(m_state->info.pic_height); }

double TheoraDecoder::aspectRatio() const {
    const th_info& info = m_state->info;
    const bool hasShape = info.aspect_numerator > 0 && info.aspect_denominator > 0;
    // Pixels without a stated shape count as square. At 720 by 480 with pixels of 8:9 this gives
    // 4:3.
    return (hasShape ? double(info.aspect_numerator) / info.aspect_denominator : 1) * width() / height();
}

double TheoraDecoder::frameRate() const {
    return double(m_state->info.fps_numerator) / m_state->info.fps_denominator;
}

std::int64_t TheoraDecoder::frameAt(double second) const {
    constexpr double slack = 1e-3; // of a frame: 0.7 as a float is a little less
    // At 30 frames a second 0.7f comes to just under 21, and the slack lifts it over. The upper
    // limit keeps the conversion within 64 bits.
    return second > 0 ? static_cast<std::int64_t>(std::min(second * frameRate() + slack, 1e18)) : 0;
}

std::int64_t TheoraDecoder::frameCount() {
    // Moves the packets to the end but leaves the shown picture alone; the next show() of another
    // frame rewinds.
    for (ogg_packet packet; !m_state->count;) m_state->nextFrame(packet);
    return *m_state->count;
}

std::int64_t TheoraDecoder::keyFrameUpTo(std::int64_t frame) {
    // The whole file has to be read first, or later key frames might still be unknown.
    frameCount();
    return m_state->knownKeyFrameUpTo(frame);
}

std::int64_t TheoraDecoder::shownFrame() const { return m_state->shown; }

bool TheoraDecoder::show(std::int64_t frame) {
    State& state = *m_state;
    if (frame == state.shown) return true;
    if (state.count && frame >= *state.count) return false;

    // Decoding starts at the last known key frame, or right after the shown frame if that is
    // nearer. From 10 to 35 with a key frame at 30, frames 11 to 29 are read but not decoded; from
    // 35 back to 32 it rewinds and decodes 30 to 32.
    const std::int64_t keyFrame = state.knownKeyFrameUpTo(frame);
    const std::int64_t first = frame > state.shown ? std::max(keyFrame, state.shown + 1) : keyFrame;
    if (state.next > first) state.rewind();
    for (ogg_packet packet; state.next <= frame;) {
        if (!state.nextFrame(packet)) return false;
        // nextFrame() has already counted on, so this packet is frame next - 1.
        if (state.next <= first) continue;
        // An empty packet, or a damaged one, leaves the picture as it was.
        if (th_decode_packetin(state.decoder, &packet, nullptr) == 0)
            th_decode_ycbcr_out(state.decoder, state.picture);
        state.shown = state.next - 1;
    }
    return true;
}

std::array<TheoraDecoder::Plane, 3> TheoraDecoder::planes() const {
    const th_info& info = m_state->info;
    const auto cut = [&](const th_img_plane& plane) {
        // Chroma planes may have half the columns or rows of the frame, which their own size
        // tells.
        const int halvedX = plane.width != int(info.frame_width),
                  halvedY = plane.height != int(info.frame_height);
        // Rounds outwards so that chroma covers the edge pixels: pic_x 3 and pic_width 5 give the
        // samples 1 to 3.
        const int left = info.pic_x >> halvedX, right = (info.pic_x + info.pic_width + halvedX) >> halvedX;
        const int top = info.pic_y >> halvedY, bottom = (info.pic_y + info.pic_height + halvedY) >> halvedY;
        return Plane{right - left, bottom - top, plane.data + std::ptrdiff_t{top} * plane.stride + left,
                     plane.stride};
    };
    return {cut(m_state->picture[0]), cut(m_state->picture[1]), cut(m_state->picture[2])};
}

// BT.601, with black at 16 and white at 235.
void TheoraDecoder::paint(ColorImage& image) const {
    const th_info& info = m_state->info;
    const int halvedX = info.pixel_fmt != TH_PF_444, halvedY = info.pixel_fmt == TH_PF_420;
    const auto row = [&](int plane, int y) {
        return m_state->picture[plane].data + std::ptrdiff_t{y} * m_state->picture[plane].stride;
    };
    const auto byte = [](int value) {
        return static_cast<std::uint8_t>(std::clamp((value + 128) >> 8, 0, 255));
    };
    const int left = info.pic_x, columns = width(), rows = height();
    for (int y = 0; y < rows; ++y) {
        // The image starts with its bottom row, the decoded planes with their top one.
        const int inFrame = info.pic_y + rows - 1 - y;
        const std::uint8_t *luma = row(0, inFrame), *blue = row(1, inFrame >> halvedY),
                           *red = row(2, inFrame >> halvedY);
        OmbraEngine::Color32* to = &image.at(0, y);
        for (int x = left; x < left + columns; ++x) {
            // The factors are in 256ths; byte() rounds and shifts them away. Luma 235 without
            // colour gives 298 * 219 = 65262, which becomes 255.
            const int light = 298 * (luma[x] - 16), b = blue[x >> halvedX] - 128, r = red[x >> halvedX] - 128;
            *to++ = {byte(light + 409 * r), byte(light - 100 * b - 208 * r), byte(light + 516 * b), 255};
        }
    }
}
