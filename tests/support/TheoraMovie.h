#pragma once

#include <functional>
#include <string>
#include <vector>

#include <theora/theoraenc.h>

// The bytes of an Ogg file with a Theora movie of ten frames a second and a key frame in every four. Another
// stream comes first, and the picture doesn't fill its frame. `luma` is asked with row 0 at the top. Its
// folder's line needs "TESTS theoraenc theoradec ogg".
inline std::string theoraMovie(int width, int height, int frames,
                               const std::function<int(int frame, int x, int y)>& luma, int red = 128) {
    constexpr int left = 4, top = 2;
    const int columns = (width + left + 15) / 16 * 16, rows = (height + top + 15) / 16 * 16;
    th_info info;
    th_info_init(&info);
    info.frame_width = columns, info.frame_height = rows;
    info.pic_width = width, info.pic_height = height, info.pic_x = left, info.pic_y = top;
    info.fps_numerator = 10, info.fps_denominator = 1;
    info.quality = 63, info.keyframe_granule_shift = 2;
    th_enc_ctx* encoder = th_encode_alloc(&info);

    std::string file;
    ogg_stream_state other, video;
    ogg_stream_init(&other, 1);
    ogg_stream_init(&video, 2);
    const auto add = [&file](ogg_stream_state& stream, ogg_packet& packet) {
        ogg_stream_packetin(&stream, &packet);
        for (ogg_page page; ogg_stream_flush(&stream, &page);)
            file.append(page.header, page.header + page.header_len)
                .append(page.body, page.body + page.body_len);
    };
    unsigned char noise[] = "sound";
    ogg_packet sound{noise, sizeof noise}, packet;
    add(other, sound);
    th_comment comment;
    th_comment_init(&comment);
    while (th_encode_flushheader(encoder, &comment, &packet) > 0) add(video, packet);

    std::vector<unsigned char> y(columns * rows), cb(y.size() / 4, 128), cr(y.size() / 4, red);
    th_ycbcr_buffer planes{{columns, rows, columns, y.data()},
                           {columns / 2, rows / 2, columns / 2, cb.data()},
                           {columns / 2, rows / 2, columns / 2, cr.data()}};
    for (int frame = 0; frame < frames; ++frame) {
        for (int i = 0; i < columns * rows; ++i) y[i] = luma(frame, i % columns - left, i / columns - top);
        th_encode_ycbcr_in(encoder, planes);
        while (th_encode_packetout(encoder, frame + 1 == frames, &packet) > 0) add(video, packet);
        add(other, sound);
    }
    ogg_stream_clear(&other);
    ogg_stream_clear(&video);
    th_encode_free(encoder);
    return file;
}
