#pragma once

#include "ui/PointerEventData.h"

namespace OmbraEngine::EventSystems {

class BaseInputModule;

// Lets one of the input modules on its node turn input into events, and keeps the selection. It comes first
// in the frame, so that the game's own input can ask what a finger is over.
class EventSystem final : public UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();
    static constexpr FrameOrder frameOrder = FrameOrder::First;
    std::string ToString() const override;

    // Of those that are enabled only this one works: the oldest, unless another of them is set.
    static EventSystem* current();
    static void setCurrent(EventSystem* system);

    BaseInputModule* currentInputModule() const;
    void UpdateModules();

    // Tells the old selection, then the new one; either may be null. It is refused while that goes on.
    void SetSelectedSceneNode(SceneNode* node, BaseEventData* data);
    void SetSelectedSceneNode(SceneNode* node);
    SceneNode* currentSelectedSceneNode() const { return m_selected.get(); }
    bool alreadySelecting() const { return m_running.selecting; }

    static std::vector<RaycastResult> RaycastAll(const PointerEventData& pointer); // the foremost first
    bool IsPointerOverSceneNode(int pointerId = -1) const; // a finger's id, or the mouse
    static bool isFocused();

    Weak<SceneNode> firstSelectedSceneNode;
    bool sendNavigationEvents = true;
    int pixelDragThreshold = 5;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    BaseInputModule* chooseModule() const;
    void switchTo(BaseInputModule* module);

    struct Running {
        std::vector<Weak<BaseInputModule>> modules;
        Weak<BaseInputModule> module;
        Ref<BaseEventData> ownData;
        bool selecting = false;
    };
    NotCopied<Running> m_running;
    NotCopied<Weak<SceneNode>> m_selected;
};

} // namespace OmbraEngine::EventSystems
