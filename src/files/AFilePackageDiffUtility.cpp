/*
 * Determines the name of the package variant and keeps the first one found in `chosen`. An
 * evaluation run takes it from the shipped XML; other runs take the stored file under AssetsPath
 * or, when that doesn't exist, the shipped entry for the system's language. Init comes first,
 * because the path of the stored file depends on its config.
 */
#include "files/AFilePackageDiffUtility.h"

#include "engine/Engine.h"
#include "engine/SystemLanguage.h"
#include "files/StreamingAssetHelper.h"
#include "host/StartConfig.h"
#include "host/XmlElement.h"
#include "native/File.h"
#include "util/StringUtility.h"

#include <filesystem>
#include <fmt/format.h>
#include <sstream>

using OmbraEngine::Log;

constinit TypeInfo AFilePackageDiffUtility::Type{
    describe<AFilePackageDiffUtility, Object>("AFilePackageDiffUtility")};

namespace {

// Points at the caller's object, not a copy; null until Init.
const StartConfig* startConfig = nullptr;
// Stays empty when the stored XML has no "diff_name", and then the next GetDiffName looks again.
std::optional<std::string> chosen;

// Null when there are none, or when they are no XML.
Ref<XmlElement> readDefaults() {
    const auto text = StreamingAssetHelper::ReadFileText("config/afile_default_diff_name_config.xml");
    try {
        return text ? XmlElement::Parse(*text) : nullptr;
    } catch (const FormatException& failure) {
        Log::exception(failure, "in the shipped package variants");
        return nullptr;
    }
}

// -1 when there is no such language.
int languageNumber(std::string_view name) {
    // Case doesn't matter. The result is the position in systemLanguageNames, which
    // GetDefaultDiffName compares with the application's systemLanguage.
    const std::string wanted = StringUtility::BetterToLower(std::string(name));
    for (int number = 0; const char* language : OmbraEngine::systemLanguageNames) {
        if (StringUtility::BetterToLower(language) == wanted) return number;
        ++number;
    }
    return -1;
}

} // namespace

void AFilePackageDiffUtility::Init(const StartConfig& config) {
    startConfig = &config;
    chosen.reset();
}

std::string AFilePackageDiffUtility::GetDiffConfigPath() {
    if (!startConfig || startConfig->AssetsPath.empty())
        throw InvalidOperationException("AssetsPath not set when GetDiffConfigPath");
    return std::filesystem::path(startConfig->AssetsPath) / "afile_diff_name.xml";
}

std::string AFilePackageDiffUtility::GetDefaultDiffName() {
    const Ref<XmlElement> defaults = readDefaults();
    if (!defaults) return "";
    for (const pugi::xml_node language : defaults->node.children("system_langauage")) {
        const std::string_view name = language.attribute("language_name").value();
        const int number = languageNumber(name);
        // An unknown name is logged, and the search goes on with the next entry.
        if (number < 0)
            Log::error(fmt::format("the shipped package variants name no language: \"{}\"", name));
        if (number == OmbraEngine::Engine::current().application.systemLanguage)
            return language.attribute("diff_name").value();
    }
    // No entry matched. A missing attribute reads as an empty string in pugixml.
    return defaults->node.attribute("default_diff_name").value();
}

std::string AFilePackageDiffUtility::GetEvaluationDiffName() {
    const Ref<XmlElement> defaults = readDefaults();
    return defaults ? defaults->node.attribute("evaluation_diff_name").value() : "";
}

std::optional<std::string> AFilePackageDiffUtility::GetDiffNameForNextRun() {
    // Outside the try block, so a missing AssetsPath reaches the caller as an exception instead of
    // becoming an empty name.
    const std::string path = GetDiffConfigPath();
    try {
        if (!std::filesystem::exists(path)) return GetDefaultDiffName();
        const auto stored = XmlElement::Parse(OrvelMobile::FileRange::wholeOf(path).read());
        const pugi::xml_attribute name = stored->node.attribute("diff_name");
        // XML without the attribute gives no value at all, while `diff_name=""` gives an empty
        // name.
        return name ? std::optional(name.value()) : std::nullopt;
    } catch (const FormatException&) {
        return ""; // no XML
    } catch (const std::exception& failure) {
        Log::exception(failure, "while choosing the package variant");
        return "";
    }
}

std::optional<std::string> AFilePackageDiffUtility::GetDiffName() {
    if (!chosen)
        chosen =
            startConfig && startConfig->IsEvaluation() ? GetEvaluationDiffName() : GetDiffNameForNextRun();
    return chosen;
}

// Leaves `chosen` alone, so a variant already chosen stays in use while the game runs.
void AFilePackageDiffUtility::SetDiffNameForNextRun(const std::string& diffName) {
    const std::string path = GetDiffConfigPath();
    pugi::xml_document document;
    // The attribute belongs to the root element, where GetDiffNameForNextRun looks for it.
    document.append_child("afile_diff_name").append_attribute("diff_name") = diffName.c_str();
    std::ostringstream text;
    document.save(text);
    try {
        OrvelMobile::replaceFile(path, text.str());
    } catch (const std::exception& failure) {
        Log::exception(failure, "while storing the package variant");
    }
}
