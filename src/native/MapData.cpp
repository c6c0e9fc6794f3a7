/*
 * Loads a scene's map from its folder and answers questions about points on the ground. map.xml
 * gives the origin, the size of a cell and the range of heights; three images become bit fields
 * and a fourth the heights. Queries turn world coordinates into a place in an image through
 * placeOf, and what lies outside gets the default answer. Loading throws on anything broken, while
 * an image that is missing is merely empty.
 */
#include "native/MapData.h"

#include "native/PackFs.h"
#include "util/ParseNumber.h"
#include "util/image/ImageCodec.h"

#include <fmt/format.h>
#include <pugixml.hpp>

namespace OrvelMobile {

using OmbraEngine::lerp;

namespace {

// In the order of MapData::BitImage, as the same index picks the file here and the bits in isSet.
constexpr const char* imageFiles[]{"passable.png", "water.png", "extended_water.png"};

std::string contentOf(const PackFs& files, const std::string& path) {
    std::optional<std::string> content = files.readAll(path);
    return content ? std::move(*content) : throw std::runtime_error(path + " can't be read");
}

float numberOf(pugi::xml_node map, const char* name) {
    const std::string_view text = map.attribute(name).value();
    const auto number = parseBareNumber<float>(text);
    // Written as a negation so that NaN, for which each comparison is false, is refused too.
    if (!number || !(std::abs(*number) <= MapData::farthest))
        throw std::runtime_error(fmt::format("map.xml: {}=\"{}\" is no number from -{} to {}", name, text,
                                             MapData::farthest, MapData::farthest));
    return *number;
}

} // namespace

MapData::MapData(const PackFs& files, const std::string& folder) {
    // The layout comes first, because readImage needs the origin and the cell to check how far an
    // image reaches.
    readLayout(contentOf(files, folder + "/map.xml"));
    for (std::size_t i = 0; i < m_images.size(); ++i) {
        const GreyImage image = readImage(files, folder + "/" + imageFiles[i]);
        // Any grey but 0 becomes a set bit.
        m_images[i] = {image.width, image.height, {image.pixels.begin(), image.pixels.end()}};
    }
    m_heights = readImage(files, folder + "/height.png");
}

void MapData::readLayout(const std::string& text) {
    pugi::xml_document document;
    if (const auto parsed = document.load_buffer(text.data(), text.size()); !parsed)
        throw std::runtime_error(fmt::format("map.xml is no XML: {}", parsed.description()));
    const pugi::xml_node map = document.child("map");
    if (!map) throw std::runtime_error("map.xml has no <map>");
    m_x = numberOf(map, "x");
    m_z = numberOf(map, "z");
    m_cell = numberOf(map, "cell");
    m_low = numberOf(map, "low");
    m_high = numberOf(map, "high");
    // Places are found by dividing by the cell, so it can't be 0. A negative one would mirror the
    // map.
    if (m_cell <= 0) throw std::runtime_error(fmt::format("map.xml: a cell of {} has no size", m_cell));
}

GreyImage MapData::readImage(const PackFs& files, const std::string& path) const {
    if (!files.exists(path)) return {};
    const std::string data = contentOf(files, path);
    GreyImage image;
    try {
        image = ImageCodec::decodeGreyPng({reinterpret_cast<const std::uint8_t*>(data.data()), data.size()});
    } catch (const std::exception& failure) {
        throw std::runtime_error(fmt::format("{}: {}", path, failure.what()));
    }
    // The far edge alone needs a look: the origin was checked when it was read, and the cell is
    // positive.
    if (std::max(m_x + m_cell * float(image.width), m_z + m_cell * float(image.height)) > farthest)
        throw std::runtime_error(fmt::format("{} reaches beyond {}", path, farthest));
    return image;
}

std::optional<MapData::Place> MapData::placeOf(float x, float z, int width, int height) const {
    // In cells from the corner of the map, with fractions. With m_x = 10 and a cell of 2, x = 15
    // is column 2.5. The upper limits are exclusive, so the whole part is a valid index, and NaN
    // fails the comparisons and gives no place.
    const double column = (double(x) - m_x) / m_cell, row = (double(z) - m_z) / m_cell;
    if (column >= 0 && column < width && row >= 0 && row < height) return Place{column, row};
    return {};
}

bool MapData::isSet(int image, float x, float z) const {
    if (image < 0 || image >= std::ssize(m_images)) return false;
    const Bits& bits = m_images[static_cast<std::size_t>(image)];
    const std::optional<Place> place = placeOf(x, z, bits.width, bits.height);
    // The bits lie row by row. In an image 4 wide, row 1.5 and column 2.5 give 1 * 4 + 2 = 6.
    return place && bits.set[static_cast<std::size_t>(int(place->row) * bits.width + int(place->column))];
}

// A pixel gives the height at its middle.
MapData::Ground MapData::groundAt(float x, float z) const {
    const std::optional<Place> place = placeOf(x, z, m_heights.width, m_heights.height);
    if (!place) return {};
    // Moves from corners to pixel middles, to find the four pixels around the point. Column 2.25
    // gives pixel 1 and u = 0.75, so the height is a quarter of pixel 1 and three quarters of
    // pixel 2.
    const double column = std::floor(place->column - 0.5), row = std::floor(place->row - 0.5);
    const float u = float(place->column - 0.5 - column), v = float(place->row - 0.5 - row);
    const auto at = [&](int right, int up) {
        // Within half a pixel of the edge a neighbour is missing, and the edge pixel stands in for
        // it. Column 0.25 gives -1 and 0, which both become 0, so the ground is level across
        // there.
        const std::uint16_t grey = m_heights.at(std::clamp(int(column) + right, 0, m_heights.width - 1),
                                                std::clamp(int(row) + up, 0, m_heights.height - 1));
        return lerp(m_low, m_high, grey / 65535.0f);
    };
    const float a = at(0, 0), b = at(1, 0), c = at(0, 1), d = at(1, 1);
    // The slopes of the same blended surface, negated: along x between a and b and between c and
    // d, along z between a and c and between b and d. If the ground rises by 2 over a cell of 2
    // along x, this is (-1, 1, 0) before it is normalized.
    const Vector3 normal{lerp(a - b, c - d, v) / m_cell, 1, lerp(a - c, b - d, u) / m_cell};
    return {lerp(lerp(a, b, u), lerp(c, d, u), v), normal.normalized()};
}

Bounds MapData::groundBounds() const {
    // map.xml may give a low above its high, which turns the heights upside down, but the box
    // needs them in order.
    const auto [low, high] = std::minmax(m_low, m_high);
    return Bounds::fromCorners({m_x, low, m_z}, {m_x + m_cell * float(m_heights.width), high,
                                                 m_z + m_cell * float(m_heights.height)});
}

} // namespace OrvelMobile
