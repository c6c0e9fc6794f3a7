#pragma once

#include "util/image/Image.h"

#include <array>
#include <istream>
#include <memory>

// The pictures of an Ogg file's Theora stream, one at a time. Other streams in it are passed over, and a file
// that is cut off ends early.
class TheoraDecoder {
public:
    // Shows the first frame. A file without one, or with too large a one, is an exception.
    explicit TheoraDecoder(std::unique_ptr<std::istream> file);
    ~TheoraDecoder();

    int width() const;
    int height() const;
    double aspectRatio() const; // with the shape of its pixels
    double frameRate() const;
    std::int64_t frameAt(double second) const; // of any second from 0 on

    // The first of these reads to the end of the file, without decoding.
    std::int64_t frameCount();
    double seconds() { return static_cast<double>(frameCount()) / frameRate(); }
    std::int64_t keyFrameUpTo(std::int64_t frame);

    // Decodes what is needed to get there, forward or back. False when the movie ends before.
    bool show(std::int64_t frame);
    std::int64_t shownFrame() const;

    // The shown frame, cut to its picture.
    struct Plane {
        int width, height;
        const std::uint8_t* top;
        std::ptrdiff_t stride;
        // Row 0 is the bottom one.
        const std::uint8_t* row(int y) const { return top + (height - 1 - y) * stride; }
    };
    std::array<Plane, 3> planes() const; // luma, blue and red chroma
    void paint(ColorImage& image) const; // of the picture's size, in colour

private:
    class Packets;
    struct State;
    std::unique_ptr<State> m_state;
};
