/*
 * Picks the decoder by the data's first bytes; a GIF is refused like anything else.
 */
#include "util/image/ImageCodec.h"

#include "util/Exceptions.h"

namespace ImageCodec {

Decoded decode(Data data) {
    if (isPng(data)) return decodePng(data);
    if (isJpeg(data)) return decodeJpeg(data);
    throw FormatException("the data is neither a PNG nor a JPEG image");
}

} // namespace ImageCodec
