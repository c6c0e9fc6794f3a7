/*
 * Looks up a device by name in an XML text and turns its entry into margins for both landscape
 * directions. find() settles the resolution first, because that decides the unit by which
 * sidesOf() multiplies each number. numberIn() reads the attributes, and its exception ends the
 * whole search.
 */
#include "ui/layout/DeviceConfig.h"

#include "host/XmlElement.h"

#include <fmt/format.h>

namespace {

float numberIn(pugi::xml_node element, const char* name) {
    const pugi::xml_attribute attribute = element.attribute(name);
    // A missing attribute counts as 0; only one that is there but unreadable throws.
    if (const std::optional<float> number = attribute ? strToFloat(attribute.value()) : 0) return *number;
    throw FormatException(
        fmt::format("{}=\"{}\" of <{}> is no number", name, attribute.value(), element.name()));
}

DeviceConfig::OrientationConfig sidesOf(pugi::xml_node block, float unit) {
    using Sides = DeviceConfig::OrientationConfig;
    constexpr std::pair<const char*, DeviceConfig::EdgeConfig Sides::*> tags[]{
        {"left", &Sides::left}, {"right", &Sides::right}, {"top", &Sides::top}, {"bottom", &Sides::bottom}};
    Sides sides;
    // A side without a tag keeps its zeros, and of several tags for one side the last one wins.
    for (const auto& [tag, side] : tags)
        for (const pugi::xml_node element : block.children(tag))
            sides.*side = {numberIn(element, "edge") * unit, numberIn(element, "corner") * unit};
    return sides;
}

} // namespace

std::optional<DeviceConfig> DeviceConfig::find(std::string_view xml, std::string_view device,
                                               OmbraEngine::Vector2 screen) {
    const Ref<XmlElement> root = XmlElement::Parse(xml);
    for (const pugi::xml_node entry : root->node.children()) {
        // An empty name finds nothing, not even an entry that has no name.
        if (device.empty() || entry.attribute("name").value() != device) continue;
        DeviceConfig config;
        config.referenceResolution = {numberIn(entry, "screen_res_w"), numberIn(entry, "screen_res_h")};
        // One side of 0 is enough to replace both by the screen's.
        const bool inFractions = config.referenceResolution.x == 0 || config.referenceResolution.y == 0;
        if (inFractions) config.referenceResolution = screen;
        // On a screen 1000 high an edge of 0.05 becomes 50. The left and right sides are
        // multiplied by the height as well.
        const float unit = inFractions ? screen.y : 1;
        for (const pugi::xml_node block : entry.children("landscape_left"))
            config.landscapeLeft = sidesOf(block, unit);
        for (const pugi::xml_node block : entry.children("landscape_right"))
            config.landscapeRight = sidesOf(block, unit);
        return config;
    }
    return std::nullopt;
}
