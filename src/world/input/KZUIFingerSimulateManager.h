#pragma once

#include "engine/SceneNode.h"
#include "world/input/KZUIFingerSimulate.h"

// Several fingers for those who have one pointer: it keeps their widgets on a canvas of its own. As long as
// it exists, what they report replaces the simulated touches in every frame.
class KZUIFingerSimulateManager final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // It is made when it is missing, and so is its canvas. Null before the application has started.
    static KZUIFingerSimulateManager* Instance();
    static void ClearStaticState();

    static constexpr std::string_view widgetPath = "Arts/Res/UIPrefab/UI_Finger_Simulate.prefab.ombext";
    bool NewFinger(float posX, float posY); // throws without the template or the canvas
    void OnDeleteFinger(int fingerId);      // throws at an unknown id; the canvas goes with the last finger
    bool IsCanvasExists() const { return bool(m_state.canvas); }

    void UpdateSimuTouches();
    void Update() override { UpdateSimuTouches(); }
    void OnDestroy() override;

private:
    void InitCanvas();
    void DeleteSelfCanvasIfEmpty();
    std::vector<SimuTouch> GetTouchInfo();

    struct State {
        Weak<OmbraEngine::SceneNode> canvas;
        std::vector<Weak<KZUIFingerSimulate>>
            fingers; // the oldest first: their order gives the touches their ids
    };
    NotCopied<State> m_state;
};
