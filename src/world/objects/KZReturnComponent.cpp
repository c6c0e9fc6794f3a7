/*
 * Finds the node that stands for "back" and sends it the "Press" message. Start runs the search
 * and the result stays in TargetObj, which InvokeClick() uses without searching again.
 */
#include "world/objects/KZReturnComponent.h"

#include "host/scene/KZOmbraHelper.h"
#include "ui/root/GUIRoot.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo KZReturnComponent::Type{describe<KZReturnComponent, ScriptBehaviour>("KZReturnComponent")};

namespace {

SceneNode* findReturnTarget(SceneNode* from, const std::optional<std::string>& name) {
    // A null start gives null, so a panel that is not found quietly ends the nested search in
    // FindTargetObj().
    if (!from || !name || name->empty()) return nullptr;
    if (name == ".") return from;
    if (name == "..") return from->parent();
    // Where a name occurs under several children, the earliest child wins.
    for (const Ref<SceneNode>& child : from->transform()->children())
        if (SceneNode* found = KZOmbraHelper::FindChildSceneNodeRecursively(*child, *name)) return found;
    return nullptr;
}

} // namespace

std::span<const Field> KZReturnComponent::fields() {
    static constexpr Field all[]{
        stored<&KZReturnComponent::nType>("nType"),
        stored<&KZReturnComponent::TargetObj>("TargetObj"),
        stored<&KZReturnComponent::TargetPanelName>("TargetPanelName"),
        stored<&KZReturnComponent::TargetObjName>("TargetObjName"),
        stored<&KZReturnComponent::nPriority>("nPriority"),
    };
    return all;
}

void KZReturnComponent::FindTargetObj() {
    // A node set beforehand wins over nType. After a failed search the next call tries again.
    if (TargetObj) return;
    if (nType == TargetType::Self) TargetObj = sceneNode();
    if (nType == TargetType::Child) TargetObj = findReturnTarget(sceneNode(), TargetObjName);
    if (nType == TargetType::Other)
        TargetObj =
            findReturnTarget(findReturnTarget(GUIRoot::GetZARNRootObj(), TargetPanelName), TargetObjName);
}

void KZReturnComponent::InvokeClick() {
    if (TargetObj) TargetObj->SendMessage("Press", nullptr, SendMessageOptions::DontRequireReceiver);
}
