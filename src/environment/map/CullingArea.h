#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/physics/BoxCollider.h"
#include "engine/rendering/Renderer.h"

class CullingAreaManager;

// An enclosed place of a map, such as a house or a cave, and what can be seen while the camera is in it or
// not.
class CullingArea final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();
    static inline bool isSuppressLog = true; // else each change of a state is logged

    using SceneNode = OmbraEngine::SceneNode;
    using Nodes = std::vector<Weak<SceneNode>>;
    std::vector<Weak<OmbraEngine::BoxCollider>> triggers; // together they are the area
    Nodes innerObjs;                                      // seen only from inside
    Nodes outerObjs;                                      // seen from anywhere but from inside another area
    Nodes hiddenObjs;                                     // not seen from inside: a roof
    std::string areaName;                                 // these two are only for authoring tools
    bool isTriggered = false;

    bool IsPositionInsideArea(OmbraEngine::Vector3 position) const;

    // The renderers of the lists are gathered whenever the area is enabled, and not when a list grows.
    void InitRenderers();
    void AddInnerObject(SceneNode* obj) { addMissing(innerObjs, {obj}); }
    void AddOuterObject(SceneNode* obj) { addMissing(outerObjs, {obj}); }
    void AddHiddenObject(SceneNode* obj) { addMissing(hiddenObjs, {obj}); }
    static void addMissing(Nodes& list, const std::vector<SceneNode*>& nodes); // many at once, in their order
    void ClearEmptyObjects();                                                  // but the hidden ones

    // Where the camera is: in another area, in this one, or in none. A state is applied once, unless the area
    // is made dirty.
    enum class CullingAreaStatus { None, Hide, Show, ShowOuter };
    using Renderers = std::vector<Weak<OmbraEngine::Renderer>>;
    void getRenderers(CullingAreaStatus status, Renderers& toShow, Renderers& toHide);
    void SetDirty() { m_state.status = CullingAreaStatus::None; }

    // For authoring tools: these switch the listed nodes themselves.
    void ShowArea() { switchNodes(CullingAreaStatus::Show); }
    void HideArea() { switchNodes(CullingAreaStatus::Hide); }
    void ShowOuterArea() { switchNodes(CullingAreaStatus::ShowOuter); }

    void OnEnable() override;
    void OnDisable() override;

private:
    bool changeTo(CullingAreaStatus status); // false when it has that one
    void switchNodes(CullingAreaStatus status);

    struct State {
        CullingAreaStatus status = CullingAreaStatus::None;
        std::array<Renderers, 3> renderers; // inner, outer, hidden
        Weak<CullingAreaManager> manager;   // to ask for one after a stop would make a new one
    };
    NotCopied<State> m_state;
};
