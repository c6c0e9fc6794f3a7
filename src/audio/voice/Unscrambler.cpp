#include "audio/voice/Unscrambler.h"

#include "engine/Log.h"
#include "files/StreamingAssetHelper.h"
#include "host/XmlElement.h"
#include "util/Exceptions.h"
#include "util/ParseNumber.h"
#include "util/Utf8.h"

#include <fmt/format.h>

// No message here quotes a text or a value: they are secrets.

Unscrambler Unscrambler::ofThisGame() {
    constexpr const char* file = "config/voice_config.xml";
    const std::optional<std::string> text = StreamingAssetHelper::ReadFileText(file);
    if (!text) return {};
    const Ref<XmlElement> root = XmlElement::Parse(*text);
    const auto number = [&](const char* name) {
        if (const auto value = strToInt(root->node.attribute(name).as_string("0"))) return *value;
        throw FormatException(fmt::format("{} of {} is no integer", name, file));
    };
    return {number("appIdKey"), number("appKeyKey"), number("mask")};
}

std::string Unscrambler::Decrypt(std::string_view data, std::int32_t key) const {
    std::string plain;
    for (std::size_t at = 0; at + 1 < data.size(); at += 2) {
        const auto pair = parseBareNumber<std::uint32_t>(data.substr(at, 2), 16);
        if (!pair) {
            OmbraEngine::Log::exception(FormatException(
                fmt::format("a scrambled text has no hexadecimal number at position {}", at)));
            return {};
        }
        plain +=
            static_cast<char>((*pair - static_cast<std::uint32_t>(key)) ^ static_cast<std::uint32_t>(mask));
    }
    return utf8::sanitise(std::move(plain));
}
