/*
 * Reads a bank's XML into a BankFile, and reports failure as a Result. The small readers at the
 * top turn an attribute into a checked value and throw through `expect` at the first thing that is
 * wrong. parseBank builds the events and volume controls from them, and `read` turns the
 * FormatException into BadFormat.
 */
#include "native/studio/BankFile.h"

#include "native/PackFs.h"
#include "util/Exceptions.h"
#include "util/ParseNumber.h"
#include "util/StringUtility.h"

#include <pugixml.hpp>

#include <cmath>
#include <unordered_set>

namespace Studio {

namespace {

void expect(bool isWellFormed) {
    if (!isWellFormed) throw FormatException("this is no bank");
}

std::string textOf(pugi::xml_node element, const char* attribute) {
    std::string text = element.attribute(attribute).value();
    expect(!text.empty());
    return text;
}

template <class Number> Number numberOf(pugi::xml_node element, const char* attribute, Number missing = 0) {
    const pugi::xml_attribute given = element.attribute(attribute);
    const std::optional<Number> number = given ? parseNumber<Number>(given.value()) : missing;
    // A missing attribute takes the default, but one that is there and isn't a number is
    // malformed. NaN has to end here, since std::clamp would let it through as a parameter's
    // default.
    expect(number && std::isfinite(*number));
    return *number;
}

bool flagOf(pugi::xml_node element, const char* attribute) {
    const int flag = numberOf<int>(element, attribute);
    expect(flag == 0 || flag == 1);
    return flag;
}

std::chrono::milliseconds timeOf(pugi::xml_node element, const char* attribute) {
    const int time = numberOf<int>(element, attribute);
    expect(time >= 0);
    return std::chrono::milliseconds(time);
}

BankFile::Parameter parseParameter(pugi::xml_node element) {
    const float min = numberOf(element, "min", 0.0f), max = numberOf(element, "max", 1.0f);
    expect(min <= max);
    // std::clamp needs min <= max, which was checked above. With 0 to 1 a default of 3 becomes 1,
    // and a missing one is min.
    return {textOf(element, "name"), min, max, std::clamp(numberOf(element, "default", min), min, max)};
}

BankFile parseBank(const std::string& text) {
    pugi::xml_document document;
    expect(document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8));
    const pugi::xml_node root = document.document_element();
    expect(root.name() == std::string_view("bank"));

    std::unordered_set<std::string> paths;
    const auto newPathOf = [&](pugi::xml_node element) {
        std::string path = textOf(element, "path");
        // Events and volume controls share one set, and letter case doesn't count: an event "Door"
        // and a control "door" make the file malformed. System looks paths up in lower case too.
        expect(paths.insert(StringUtility::BetterToLower(path)).second);
        return path;
    };

    BankFile bank;
    bank.bytes = text.size();
    bank.hasStrings = flagOf(root, "strings");
    for (const pugi::xml_node element : root.children("event")) {
        BankFile::Event& event = bank.events.emplace_back();
        event.path = newPathOf(element);
        event.length = timeOf(element, "length");
        event.fadeOut = timeOf(element, "fadeOut");
        event.loops = flagOf(element, "loop");
        event.is3D = flagOf(element, "is3D");
        for (const pugi::xml_node parameter : element.children("parameter"))
            event.parameters.push_back(parseParameter(parameter));
    }
    for (const pugi::xml_node element : root.children("vca")) bank.vcas.push_back(newPathOf(element));
    return bank;
}

} // namespace

std::string_view nameOf(Result result) {
    constexpr std::string_view names[]{"Ok", "FileNotFound", "BadFormat", "NotStarted"};
    return names[static_cast<int>(result)];
}

Result BankFile::read(std::string_view path, BankFile& bank) {
    const std::optional<std::string> text = OrvelMobile::PackFs::shared().readAll(path);
    if (!text) return Result::FileNotFound;
    try {
        // Assigned only once the whole text is parsed, so a malformed file leaves the caller's
        // bank as it was.
        bank = parseBank(*text);
        return Result::Ok;
    } catch (const FormatException&) {
        return Result::BadFormat;
    }
}

} // namespace Studio
