#pragma once

#include "ui/AxisEventData.h"
#include "ui/BaseInput.h"
#include "ui/EventSystem.h"

namespace OmbraEngine::EventSystems {

// Turns input into UI events while it is the active module of the event system on its node.
class BaseInputModule : public UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual void Process() = 0;    // in each frame, the active one
    virtual void UpdateModule() {} // before that, all
    virtual bool IsModuleSupported() { return true; }
    virtual bool ShouldActivateModule() { return isActiveAndEnabled(); }
    virtual void ActivateModule() {}
    virtual void DeactivateModule() {}
    virtual bool IsPointerOverSceneNode(int /*pointerId*/) const { return false; }

    EventSystem* eventSystem() const { return m_system.get(); }
    BaseInput& input(); // the override, else the plain one of its node, which is added if need be
    Weak<BaseInput> inputOverride;

    // A simulated finger reaches what lies under its own widget.
    static RaycastResult FindFirstRaycast(std::span<const RaycastResult> candidates, bool isSimuFinger);
    static MoveDirection DetermineMoveDirection(Vector2 move); // none within the dead zone
    static SceneNode* FindCommonRoot(SceneNode* a, SceneNode* b);

    void Awake() override; // gives its node an event system, if it has none
    void OnEnable() override;
    void OnDisable() override;

protected:
    // Tells the nodes that the pointer has left, then those that it has entered; each before its parent.
    static void HandlePointerExitAndEnter(PointerEventData& pointer, SceneNode* newEnterTarget);

    // The same records each time, unused again.
    AxisEventData& GetAxisEventData(Vector2 move);
    BaseEventData& GetBaseEventData();

private:
    Weak<EventSystem> m_system;
    Weak<BaseInput> m_defaultInput;
    NotCopied<Ref<AxisEventData>> m_axisData;
    NotCopied<Ref<BaseEventData>> m_baseData;
};

} // namespace OmbraEngine::EventSystems
