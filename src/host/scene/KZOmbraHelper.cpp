/*
 * Helpers for finding child nodes and components, converting between world and node space, and
 * setting layers by component. The Find functions answer null on a miss, and the Require functions
 * wrap them and throw instead.
 */
#include "host/scene/KZOmbraHelper.h"

#include <fmt/format.h>

namespace KZOmbraHelper {

using OmbraEngine::Transform;

// ---- Children

SceneNode* FindChild(const SceneNode& obj, std::string_view name) {
    const Transform* found = obj.transform()->Find(name);
    return found ? found->sceneNode() : nullptr;
}

SceneNode* RequireChild(const SceneNode& obj, std::string_view name) {
    if (SceneNode* child = FindChild(obj, name)) return child;
    throw InvalidOperationException(fmt::format("Child with name {} not found in {}", name, obj.ToString()));
}

Component* FindChildComponent(const SceneNode& obj, std::string_view childName, const TypeInfo& type) {
    const SceneNode* child = FindChild(obj, childName);
    return child ? child->GetComponent(type) : nullptr;
}

// The error is the same whether the child is missing or the child lacks the component.
Component* RequireChildComponent(const SceneNode& obj, std::string_view name, const TypeInfo& type) {
    if (Component* component = FindChildComponent(obj, name, type)) return component;
    throw InvalidOperationException(fmt::format("Component with child name {} and type {} not found in {}",
                                                name, type.shortName(), obj.ToString()));
}

SceneNode* FindChildSceneNodeRecursively(SceneNode& obj, std::string_view name,
                                         std::optional<std::string_view> ignoreName) {
    const std::string own = obj.name().value_or("");
    // Tested before the wanted name, so a node that matches both is passed over with its branch.
    // Without an ignoreName this is never equal.
    if (own == ignoreName) return nullptr;
    if (own == name) return &obj;
    // Depth first: the whole branch of one child is searched before the next child, so a deep
    // match in the first wins over a shallow one in the second.
    for (const Ref<SceneNode>& child : obj.transform()->children())
        if (SceneNode* found = FindChildSceneNodeRecursively(*child, name, ignoreName)) return found;
    return nullptr;
}

bool isActiveIn(const SceneNode& branch, const SceneNode& node) {
    // The walk stops on reaching branch, before its own activeSelf is looked at. An inactive node
    // on the way stops it early, and a node outside the branch runs it up to null; both give
    // false.
    const SceneNode* at = &node;
    while (at && at != &branch && at->activeSelf()) at = at->parent();
    return at == &branch;
}

// ---- Spaces

Vector3 ConvertToGlobalPos(const SceneNode* referenceObj, Vector3 pos) {
    return isNull(referenceObj) ? pos : referenceObj->transform()->TransformPoint(pos);
}
Vector3 ConvertToLocalPos(const SceneNode* referenceObj, Vector3 pos) {
    return isNull(referenceObj) ? pos : referenceObj->transform()->InverseTransformPoint(pos);
}
// Goes through the matrix, so scale applies but the node's position does not, unlike
// ConvertToGlobalPos.
Vector3 ConvertToGlobalVector(const SceneNode* referenceObj, Vector3 vector) {
    return isNull(referenceObj) ? vector
                                : referenceObj->transform()->localToWorldMatrix().MultiplyVector(vector);
}
Vector3 ConvertToLocalVector(const SceneNode* referenceObj, Vector3 vector) {
    return isNull(referenceObj) ? vector
                                : referenceObj->transform()->worldToLocalMatrix().MultiplyVector(vector);
}
Vector3 ConvertToGlobalDirection(const SceneNode* referenceObj, Vector3 direction) {
    return isNull(referenceObj) ? direction : referenceObj->transform()->TransformDirection(direction);
}
Vector3 ConvertToLocalDirection(const SceneNode* referenceObj, Vector3 direction) {
    return isNull(referenceObj) ? direction : referenceObj->transform()->InverseTransformDirection(direction);
}

// ---- Layers and colours

void SetComponentsLayer(SceneNode& gameObj, const TypeInfo& type, int layer, std::uint32_t exceptLayerMask) {
    // The mask is tested against the layer the node has before the change. With mask 0x20, a node
    // on layer 5 gives 0x20 >> 5 = 1 and is skipped, while layer 4 gives 2, whose lowest bit is 0,
    // and is set.
    for (SceneNode* node : gameObj.branch())
        if (!(exceptLayerMask >> node->layer() & 1) && node->GetComponent(type)) node->setLayer(layer);
}

// Alpha is left out, and each channel is padded to two digits: 5 becomes "05", so the text always
// has six.
std::string RGBHexString(Color32 color) {
    return fmt::format("{:02x}{:02x}{:02x}", color.r, color.g, color.b);
}

} // namespace KZOmbraHelper
