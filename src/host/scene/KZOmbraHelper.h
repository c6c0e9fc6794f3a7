#pragma once

#include "engine/SceneNode.h"

// What much of the host needs of scene nodes and colours.
namespace KZOmbraHelper {

using OmbraEngine::Color32;
using OmbraEngine::Component;
using OmbraEngine::SceneNode;
using OmbraEngine::Vector3;

// ---- Children, by a path such as "panel/button"

SceneNode* FindChild(const SceneNode& obj, std::string_view name);    // null when there is none
SceneNode* RequireChild(const SceneNode& obj, std::string_view name); // throws then

Component* FindChildComponent(const SceneNode& obj, std::string_view childName, const TypeInfo& type);
Component* RequireChildComponent(const SceneNode& obj, std::string_view name, const TypeInfo& type);
template <class T> T* FindChildComponent(const SceneNode& obj, std::string_view childName) {
    return as<T>(FindChildComponent(obj, childName, T::Type));
}
template <class T> T* RequireChildComponent(const SceneNode& obj, std::string_view name) {
    return as<T>(RequireChildComponent(obj, name, T::Type));
}

// By name at any depth, the node itself first; passes over whole branches whose top is named `ignoreName`.
SceneNode* FindChildSceneNodeRecursively(SceneNode& obj, std::string_view name,
                                         std::optional<std::string_view> ignoreName = {});
template <class T> T* FindChildComponentRecursively(SceneNode& obj, std::string_view childName) {
    const SceneNode* found = FindChildSceneNodeRecursively(obj, childName);
    return found ? found->GetComponent<T>() : nullptr;
}

// Whether the node would be active if that branch, which it is in, were.
bool isActiveIn(const SceneNode& branch, const SceneNode& node);

// ---- Between the world and the space of a node. Without a node nothing changes.

Vector3 ConvertToGlobalPos(const SceneNode* referenceObj, Vector3 pos);
Vector3 ConvertToLocalPos(const SceneNode* referenceObj, Vector3 pos);
Vector3 ConvertToGlobalVector(const SceneNode* referenceObj, Vector3 vector); // turned and scaled
Vector3 ConvertToLocalVector(const SceneNode* referenceObj, Vector3 vector);
Vector3 ConvertToGlobalDirection(const SceneNode* referenceObj, Vector3 direction); // only turned
Vector3 ConvertToLocalDirection(const SceneNode* referenceObj, Vector3 direction);

inline float GetMagnitudeH(Vector3 v) { return std::hypot(v.x, v.z); }

// ---- Layers

// Of each node in the branch that has such a component, unless its present layer is in the mask.
void SetComponentsLayer(SceneNode& gameObj, const TypeInfo& type, int layer, std::uint32_t exceptLayerMask);
template <class T> void SetComponentsLayer(SceneNode& gameObj, int layer, std::uint32_t exceptLayerMask = 0) {
    SetComponentsLayer(gameObj, T::Type, layer, exceptLayerMask);
}

// ---- Colours packed as 0xAARRGGBB

constexpr std::uint8_t GetAlpha(std::uint32_t c) { return static_cast<std::uint8_t>(c >> 24); }
constexpr std::uint8_t GetRed(std::uint32_t c) { return static_cast<std::uint8_t>(c >> 16); }
constexpr std::uint8_t GetGreen(std::uint32_t c) { return static_cast<std::uint8_t>(c >> 8); }
constexpr std::uint8_t GetBlue(std::uint32_t c) { return static_cast<std::uint8_t>(c); }
constexpr Color32 UInt32ToColor32(std::uint32_t c) {
    return {GetRed(c), GetGreen(c), GetBlue(c), GetAlpha(c)};
}
std::string RGBHexString(Color32 color); // "ff8000"

} // namespace KZOmbraHelper
