/*
 * Works out in each update which state each registered area is in, by the position of the main
 * camera. The areas add their renderers to two shared lists when their state has changed, and
 * these are then switched and emptied. It also carries the areas' lists over when nodes are taken
 * out of their parents.
 */
#include "environment/map/CullingAreaManager.h"

#include "engine/Log.h"
#include "engine/rendering/Camera.h"
#include "host/scene/SoleComponent.h"

#include <fmt/format.h>

#include <unordered_set>

using namespace OmbraEngine;

constinit TypeInfo CullingAreaManager::Type{
    describe<CullingAreaManager, ScriptBehaviour>("CullingAreaManager")};

namespace {

void switchAndForget(CullingArea::Renderers& renderers, bool on) {
    for (const Weak<Renderer>& renderer : renderers)
        if (renderer) renderer->setEnabled(on);
    renderers.clear();
}

} // namespace

CullingAreaManager& CullingAreaManager::Instance() { return SoleComponent<CullingAreaManager>::get(); }

void CullingAreaManager::RegisterCullingArea(CullingArea& area) {
    std::string name = area.name().value_or("");
    // The area that came first keeps the name. A refused one isn't asked in Update, so its
    // renderers stay as they are.
    if (std::ranges::find(m_areas, name, &Entry::name) == m_areas.end())
        m_areas.push_back({std::move(name), &area});
    else
        Log::warning(fmt::format("Register culling area has same name: {}.", name));
}

void CullingAreaManager::UnregisterCullingArea(const CullingArea& area) {
    // Compared by address and not by name, so a refused area that is disabled doesn't remove the
    // one that holds its name.
    std::erase_if(m_areas, [&](const Entry& entry) { return entry.area == &area; });
}

bool CullingAreaManager::IsAreaTriggered(const CullingArea& area) const {
    const auto entry = std::ranges::find(m_areas, &area, &Entry::area);
    return entry != m_areas.end() && entry->isInside;
}

void CullingAreaManager::SetAllAreaDirty() {
    for (const Entry& entry : m_areas) entry.area->SetDirty();
}

void CullingAreaManager::Update() {
    using enum CullingArea::CullingAreaStatus;
    const Camera* camera = Camera::main();
    if (!camera) return;
    const Vector3 eye = camera->transform()->position();
    // All areas are tested before any state is chosen, since being in one decides for the rest.
    // With the camera in A alone, A gets Show and B gets Hide; in neither, both get ShowOuter;
    // where they overlap, both get Show.
    for (Entry& entry : m_areas) entry.isInside = entry.area->IsPositionInsideArea(eye);

    const auto ofTheOthers = std::ranges::any_of(m_areas, &Entry::isInside) ? Hide : ShowOuter;
    for (const Entry& entry : m_areas)
        entry.area->getRenderers(entry.isInside ? Show : ofTheOthers, m_showRenderers, m_hideRenderers);
    // Hiding has to come first, so that a renderer in both lists ends up enabled.
    switchAndForget(m_hideRenderers, false);
    switchAndForget(m_showRenderers, true);
}

void CullingAreaManager::keepInTheirAreas(const std::vector<SceneNode*>& nodes, const SceneNode& map) {
    // Those of an inactive map aren't registered yet.
    std::vector<CullingArea*> areas = map.GetComponentsInChildren<CullingArea>(true);
    for (const Entry& entry : m_areas)
        if (std::ranges::find(areas, entry.area) == areas.end()) areas.push_back(entry.area);

    const std::unordered_set<SceneNode*> leaving(nodes.begin(), nodes.end());
    const auto isLeaving = [&](SceneNode* node) { return leaving.contains(node); };
    for (CullingArea* area : areas)
        for (CullingArea::Nodes* list : {&area->innerObjs, &area->outerObjs, &area->hiddenObjs}) {
            // Gathered apart from the list, because addMissing may grow the list and so can't run
            // while it is being walked.
            std::vector<SceneNode*> members;
            for (const Weak<SceneNode>& top : *list)
                if (top) std::ranges::copy_if(top->branch(), std::back_inserter(members), isLeaving);
            CullingArea::addMissing(*list, members);
        }
}
