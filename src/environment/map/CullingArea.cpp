/*
 * Tells whether a position lies in the area's trigger boxes, and which of its three lists are seen
 * in each state. When enabled, an area gathers the renderers of its lists and registers with the
 * manager, which asks it in its updates what to show and hide. The calls that switch whole nodes
 * use the same tables. Both ways pass through changeTo and share one status, so what either has
 * applied isn't applied again until another state comes or SetDirty is called.
 */
#include "environment/map/CullingArea.h"

#include "engine/Log.h"
#include "environment/map/CullingAreaManager.h"
#include "host/StopGameCleaner.h"
#include "util/object/Field.h"

#include <fmt/format.h>

#include <unordered_set>

using namespace OmbraEngine;

constinit TypeInfo CullingArea::Type{describe<CullingArea, ScriptBehaviour>("CullingArea")};

std::span<const Field> CullingArea::fields() {
    static constexpr Field all[]{
        stored<&CullingArea::areaName>("areaName"),     stored<&CullingArea::triggers>("triggers"),
        stored<&CullingArea::innerObjs>("innerObjs"),   stored<&CullingArea::outerObjs>("outerObjs"),
        stored<&CullingArea::hiddenObjs>("hiddenObjs"), stored<&CullingArea::isTriggered>("isTriggered"),
    };
    return all;
}

namespace {

const bool areasGetQuietAgain = StopGameCleaner::Register([] { CullingArea::isSuppressLog = true; });

// The order is that of State::renderers and of the columns in areaStates, so a list that is added
// or moved has to change in all three.
constexpr struct {
    CullingArea::Nodes CullingArea::*nodes;
    const char* entryName;
} areaLists[]{
    {&CullingArea::innerObjs, "innderObj"},
    {&CullingArea::outerObjs, "outerObj"},
    {&CullingArea::hiddenObjs, "hiddenObj"},
};

// By status, with what it shows of each of those lists.
constexpr struct {
    const char* name;
    bool shows[3];
} areaStates[]{
    {"None"},
    {"HideArea", {false, false, true}},
    {"ShowArea", {true, true, false}},
    {"ShowOuterArea", {false, true, true}},
};

// The centre is neither turned nor scaled, and no scale of a parent counts: maps are made for that.
bool IsPositionInsideBoxCollider(const BoxCollider& trigger, Vector3 position) {
    const Transform& place = *trigger.transform();
    // The offset from the centre is turned into the box's own axes, where each side can be
    // compared by itself. A size of 4 at a local scale of 2 gives a half of 4, and a point exactly
    // 4 away still counts as inside.
    const Vector3 away =
        absolute(place.InverseTransformDirection(position - (place.position() + trigger.center())));
    const Vector3 half = scaled(trigger.size(), place.localScale()) / 2;
    return away.x <= half.x && away.y <= half.y && away.z <= half.z;
}

} // namespace

void CullingArea::OnEnable() {
    // This comes before registering, so that the manager's first question already finds the
    // renderers.
    InitRenderers();
    m_state.manager = &CullingAreaManager::Instance();
    m_state.manager->RegisterCullingArea(*this);
}

void CullingArea::OnDisable() {
    if (m_state.manager) m_state.manager->UnregisterCullingArea(*this);
}

bool CullingArea::IsPositionInsideArea(Vector3 position) const {
    return std::ranges::any_of(triggers, [position](const Weak<BoxCollider>& trigger) {
        return trigger && IsPositionInsideBoxCollider(*trigger, position);
    });
}

// ---- The lists

void CullingArea::InitRenderers() {
    for (std::size_t list = 0; list < std::size(areaLists); ++list) {
        Renderers& found = m_state.renderers[list];
        found.clear();
        for (const Weak<SceneNode>& node : this->*areaLists[list].nodes) {
            if (!node) continue;
            // An active node also gives the renderers below it, an inactive one just those on
            // itself.
            const std::vector<Renderer*> below = node->activeInHierarchy()
                                                     ? node->GetComponentsInChildren<Renderer>()
                                                     : node->GetComponents<Renderer>();
            found.insert(found.end(), below.begin(), below.end());
        }
    }
}

// A list of a big map has thousands of nodes, so it isn't searched for each new one.
void CullingArea::addMissing(Nodes& list, const std::vector<SceneNode*>& nodes) {
    std::unordered_set<const SceneNode*> listed;
    for (const Weak<SceneNode>& node : list) listed.insert(node.get());
    // The set takes in each node as it is added, so one that comes twice in nodes is listed once.
    for (SceneNode* node : nodes)
        if (!isNull(node) && listed.insert(node).second) list.emplace_back(node);
}

void CullingArea::ClearEmptyObjects() {
    const auto isGone = [](const auto& entry) { return !entry; };
    std::erase_if(triggers, isGone);
    std::erase_if(innerObjs, isGone);
    std::erase_if(outerObjs, isGone);
}

// ---- The states

bool CullingArea::changeTo(CullingAreaStatus status) {
    // The new status is stored in the same step that compares the old one. After SetDirty the old
    // one is None, so Hide, Show or ShowOuter then counts as a change, whichever it is.
    if (std::exchange(m_state.status, status) == status) return false;
    if (!isSuppressLog) Log::info(fmt::format("{}: {}", areaStates[int(status)].name, name().value_or("")));
    return true;
}

void CullingArea::getRenderers(CullingAreaStatus status, Renderers& toShow, Renderers& toHide) {
    if (!changeTo(status)) return;
    for (std::size_t list = 0; list < std::size(areaLists); ++list) {
        // Whole states are applied, not differences: from ShowOuter to Show the inner and outer
        // lists go to toShow and the hidden one to toHide, though the outer ones were shown
        // before.
        Renderers& to = areaStates[int(status)].shows[list] ? toShow : toHide;
        to.insert(to.end(), m_state.renderers[list].begin(), m_state.renderers[list].end());
    }
}

void CullingArea::switchNodes(CullingAreaStatus status) {
    const std::string ownName = name().value_or(""); // it may be destroyed by what it switches
    if (!changeTo(status)) return;
    for (std::size_t list = 0; list < std::size(areaLists); ++list) {
        const Nodes& nodes = this->*areaLists[list].nodes;
        for (std::size_t i = 0; i < nodes.size(); ++i)
            if (nodes[i])
                nodes[i]->SetActive(areaStates[int(status)].shows[list]);
            else
                Log::warning(fmt::format("Culling area {} has null {} at index {}", ownName,
                                         areaLists[list].entryName, i));
    }
}
