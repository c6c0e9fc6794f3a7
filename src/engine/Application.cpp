/*
 * Passes requests on to whatever functions the host has filled in, and logs when one is absent.
 * Permissions that were given are kept in a list, which answers later questions.
 */
#include "engine/Application.h"

#include "engine/Log.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo Application::Type{describeStatic("OmbraEngine.Application")};

void Application::OpenURL(const std::string& url) const {
    if (openUrl)
        openUrl(url);
    else
        Log::warning("Nothing here opens the URL " + url);
}

std::optional<std::string> Application::CallAndroid(const AndroidCall& call) const {
    if (callAndroid) return callAndroid(call).value_or("");
    Log::error("Nothing here calls the Android method " + call.className + '.' + call.method);
    return {};
}

bool Application::StartProcess(const std::string& program, const std::string& arguments) const {
    if (startProcess && startProcess(program, arguments)) return true;
    Log::error((startProcess ? "The system did not start " : "Nothing here starts the program ") + program);
    return false;
}

bool Application::HasUserAuthorization(UserAuthorization kind) const {
    return std::ranges::find(granted, kind) != granted.end();
}

Ref<AsyncOperation> Application::RequestUserAuthorization(UserAuthorization kind) {
    // A permission already in the list is not asked for again, and a refusal adds nothing.
    if (!HasUserAuthorization(kind) && askPermission && askPermission(kind)) granted.push_back(kind);
    Ref<AsyncOperation> request = make<AsyncOperation>();
    // The request is finished even after a refusal, so being done does not mean granted;
    // HasUserAuthorization tells.
    request->finish();
    return request;
}

int LayerTable::NameToLayer(std::string_view name) const {
    const auto found = std::find(names.begin(), names.end(), name);
    // The empty name is turned away, or it would find the free layer 3. "Water" gives 4.
    return name.empty() || found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

} // namespace OmbraEngine
