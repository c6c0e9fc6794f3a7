#include "environment/map/CullingAreaManager.h"

#include "engine/Log.h"
#include "engine/rendering/Camera.h"
#include "host/scene/SoleComponent.h"

#include <fmt/format.h>

#include <unordered_map>
#include <unordered_set>

using namespace OmbraEngine;

constinit TypeInfo CullingAreaManager::Type{
    describe<CullingAreaManager, ScriptBehaviour>("CullingAreaManager")};

namespace {

std::vector<SceneNode*> branchesOf(const CullingArea::Nodes& tops) {
    std::vector<SceneNode*> nodes;
    for (const Weak<SceneNode>& top : tops)
        if (top) std::ranges::copy(top->branch(), std::back_inserter(nodes));
    return nodes;
}

std::string_view nameOfNode(const SceneNode& node) { return node.name() ? *node.name() : std::string_view(); }

void switchAndForget(CullingArea::Renderers& renderers, bool on) {
    for (const Weak<Renderer>& renderer : renderers)
        if (renderer) renderer->setEnabled(on);
    renderers.clear();
}

} // namespace

CullingAreaManager& CullingAreaManager::Instance() { return SoleComponent<CullingAreaManager>::get(); }

void CullingAreaManager::RegisterCullingArea(CullingArea& area) {
    std::string name(nameOfNode(*area.sceneNode()));
    if (std::ranges::find(m_areas, name, &Entry::name) == m_areas.end())
        m_areas.push_back({std::move(name), &area});
    else
        Log::warning(fmt::format("Register culling area has same name: {}.", name));
}

void CullingAreaManager::UnregisterCullingArea(const CullingArea& area) {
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
    for (Entry& entry : m_areas) entry.isInside = entry.area->IsPositionInsideArea(eye);

    const auto ofTheOthers = std::ranges::any_of(m_areas, &Entry::isInside) ? Hide : ShowOuter;
    for (const Entry& entry : m_areas)
        entry.area->getRenderers(entry.isInside ? Show : ofTheOthers, m_showRenderers, m_hideRenderers);
    switchAndForget(m_hideRenderers, false);
    switchAndForget(m_showRenderers, true);
}

CullingAreaManager::Areas CullingAreaManager::registeredAreas() const {
    Areas areas;
    for (const Entry& entry : m_areas) areas.push_back(entry.area);
    return areas;
}

// One walk through the areas serves all of the nodes.
std::vector<CullingAreaManager::Relation>
CullingAreaManager::findRelatedAreas(const std::vector<SceneNode*>& nodes, const Areas& areas) {
    std::unordered_map<std::string_view, Relation> byName;
    for (const SceneNode* node : nodes) byName[nameOfNode(*node)];
    const auto relate = [&](const CullingArea::Nodes& list, Relation relation) {
        for (const SceneNode* member : branchesOf(list))
            if (const auto wanted = byName.find(nameOfNode(*member));
                wanted != byName.end() && !wanted->second.area)
                wanted->second = relation;
    };
    for (CullingArea* area : areas) {
        relate(area->innerObjs, {1, area});
        relate(area->outerObjs, {2, area});
    }
    std::vector<Relation> relations;
    for (const SceneNode* node : nodes) relations.push_back(byName[nameOfNode(*node)]);
    return relations;
}

void CullingAreaManager::keepInTheirAreas(const std::vector<SceneNode*>& nodes, const SceneNode& map) {
    // The map's own come first, since another one may use the same names. If it is inactive, they aren't
    // registered yet.
    Areas areas = map.GetComponentsInChildren<CullingArea>(true);
    for (CullingArea* area : registeredAreas())
        if (std::ranges::find(areas, area) == areas.end()) areas.push_back(area);

    std::unordered_map<CullingArea::Nodes*, std::vector<SceneNode*>> joining;
    const std::vector<Relation> relations = findRelatedAreas(nodes, areas);
    for (std::size_t i = 0; i < nodes.size(); ++i)
        if (const auto [innerOuter, area] = relations[i]; area)
            joining[innerOuter == 1 ? &area->innerObjs : &area->outerObjs].push_back(nodes[i]);

    const std::unordered_set<SceneNode*> leaving(nodes.begin(), nodes.end());
    for (CullingArea* area : areas)
        for (SceneNode* hidden : branchesOf(area->hiddenObjs))
            if (leaving.contains(hidden)) joining[&area->hiddenObjs].push_back(hidden);
    for (const auto& [list, members] : joining) CullingArea::addMissing(*list, members);
}
