/*
 * Finds hang points by name and hangs nodes on them. FindHangPoint fills a map from the stored
 * list when it finds the map empty, and AttachSubObj uses that look-up before it checks or moves
 * the node.
 */
#include "world/assist/HangPointList.h"

#include "engine/Log.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo HangPointList::Type{describe<HangPointList, ScriptBehaviour>("OmbraAssist.HangPointList")};

std::span<const Field> HangPointList::fields() {
    static constexpr Field all[]{
        stored<&HangPointList::m_hangPoints>("m_hangPoints"),
        stored<&HangPointList::m_hangPointToTest>("m_hangPointToTest"),
        stored<&HangPointList::m_subObjToTest>("m_subObjToTest"),
    };
    return all;
}

HangPointInfo* HangPointList::FindHangPoint(std::string_view name) {
    // Points without a name are left out. While none has a name the map stays empty and each call
    // goes through the list again.
    if (m_hangPointMap.empty())
        for (const auto& point : m_hangPoints)
            if (point && point->name && !point->name->empty()) m_hangPointMap[*point->name] = point;
    const auto found = m_hangPointMap.find(name);
    return found == m_hangPointMap.end() ? nullptr : found->second.get();
}

void HangPointList::AttachSubObj(SceneNode* subObj, std::string_view hangPointName) {
    const Ref<HangPointInfo> point = FindHangPoint(hangPointName); // a script may hear of the new parent
    if (!point)
        return Log::warning(
            fmt::format("not hang point with name: {}, on: {}", hangPointName, name().value_or("")));
    if (isNull(subObj)) throw ArgumentNullException("subObj");
    if (!point->hangObj)
        throw NullReferenceException(fmt::format("the hang point {} has no hangObj", hangPointName));
    // The parent comes first, since the offset and rotation set next are relative to it.
    subObj->transform()->SetParent(point->hangObj->transform(), false);
    subObj->transform()->setLocalPosition(point->offset);
    subObj->transform()->setLocalEulerAngles(point->rotation);
}

} // namespace OmbraAssist
