#pragma once

#include "engine/ScriptBehaviour.h"
#include "util/object/OwnRef.h"
#include "world/assist/HangPointInfo.h"

#include <map>

namespace OmbraAssist {

// The hang points of a model. They go by the names that they had at the first look-up; of two with one name,
// the later counts.
class HangPointList final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    HangPointInfo* FindHangPoint(std::string_view name); // null when there is none
    void AttachSubObj(OmbraEngine::SceneNode* subObj, std::string_view hangPointName); // then a warning

private:
    std::vector<OwnRef<HangPointInfo>> m_hangPoints;
    BeginsAnew<std::map<std::string, Ref<HangPointInfo>, std::less<>>> m_hangPointMap;

    // What an authoring tool tries out. Only recorded.
    std::string m_hangPointToTest;
    Weak<OmbraEngine::SceneNode> m_subObjToTest;
};

} // namespace OmbraAssist
