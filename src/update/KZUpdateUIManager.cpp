/*
 * Makes windows from resource paths and keeps those from CreateDialog in a list, in the order they
 * were made. The list lets DestroyInstance remove them together, and holds the question each one
 * asks. A window from instantiate is not in it, so its caller has to destroy it and can set no
 * question for it.
 */
#include "update/KZUpdateUIManager.h"

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"
#include "ui/graphics/CanvasSortingOrderHelper.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/root/GUIRoot.h"

#include <fmt/format.h>

using namespace OmbraEngine;

KZUpdateUIManager& KZUpdateUIManager::Instance() {
    static KZUpdateUIManager instance;
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(ClearStaticState);
    return instance;
}

void KZUpdateUIManager::DestroyInstance() {
    // The list is emptied before the first node is destroyed, so nothing that this sets off finds
    // old entries.
    for (const Dialog& dialog : std::exchange(Instance().m_dialogSet, {}))
        EngineObject::Destroy(dialog.node.get());
}

SceneNode* KZUpdateUIManager::CreateDialog(std::string_view path) {
    SceneNode* dialog = instantiate(path, GUIRoot::GetZARNRootObj());
    if (dialog) m_dialogSet.push_back({dialog});
    return dialog;
}

SceneNode* KZUpdateUIManager::instantiate(std::string_view path, SceneNode* parent) {
    auto* original = Engine::current().resources.Load<SceneNode>(path);
    if (!original) {
        Log::error(fmt::format("failed to load dialog from resources: {}", path));
        return nullptr;
    }
    // With false the copy keeps its local placement under the parent, not its place in the world.
    auto* dialog =
        as<SceneNode>(EngineObject::Instantiate(original, parent ? parent->transform() : nullptr, false));
    InitDialog(*dialog);
    return dialog;
}

void KZUpdateUIManager::InitDialog(SceneNode& dialog) {
    // Reuses a raycaster that the template already has, so a repeated call adds no second one.
    dialog.getOrAddComponent<UI::GraphicRaycaster>();
    UI::CanvasSortingOrderHelper::SetCanvasSortingOrderEx(dialog, 0, 10000, 32767);
}

void KZUpdateUIManager::DestroyDialog(SceneNode* dialog) {
    std::erase_if(m_dialogSet, [dialog](const Dialog& kept) { return kept.node == dialog; });
    EngineObject::Destroy(dialog);
}

void KZUpdateUIManager::setQuestion(const SceneNode* dialog, std::optional<std::string> question) {
    for (Dialog& kept : m_dialogSet)
        if (kept.node == dialog) kept.question = question;
}

std::optional<std::string> KZUpdateUIManager::openQuestion() const {
    // Goes from the newest window to the oldest: if both A and a later B ask, B's question is
    // given, and A's once B is gone or its question is taken back. The order of making counts, not
    // that of asking.
    for (auto kept = m_dialogSet.rbegin(); kept != m_dialogSet.rend(); ++kept)
        if (kept->node && kept->question) return kept->question;
    return {};
}
