#pragma once

#include "engine/KeyCode.h"
#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

// Shows the effect of a reward at the press of a key: a burst, and then a missile of a random quality in one
// direction after the other. Another key puts everything back.
class Fx_Bonus final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum SubFxDirection : int { Left, TopLeft, TopRight, Right, Bottom };
    enum SubFxQuality : int { White, Blue, Yellow, Green, Purple };

    OmbraEngine::KeyCode startKey = OmbraEngine::KeyCode::T, resetKey = OmbraEngine::KeyCode::R;
    Weak<OmbraEngine::SceneNode> backGroundFx, fx1; // before the burst, and the burst
    float delay = 0.6f;                             // until the first direction
    std::vector<float> eachDirectionDelay{0.4f, 0.3f, 0.1f, 0.1f};
    std::vector<SubFxDirection> order{Left, TopLeft, TopRight, Right, Bottom};

    // A node for each direction, and the names of its two children for each quality.
    std::vector<Weak<OmbraEngine::SceneNode>> directionObjs;
    std::vector<std::string> missleObjectName{"white_missile", "blue_missile", "yellow_missile",
                                              "green_missile", "purple_missile"};
    std::vector<std::string> fxObjectName{"white", "blue", "yellow", "green", "purple"};

    OmbraEngine::Routine StartFx();
    void PlaySubFx(SubFxDirection dir, SubFxQuality quality);
    static SubFxQuality RandomQuality();
    void DisableFxAll();
    void Reset() { DisableFxAll(); }

    void Start() override;
    void Update() override;

private:
    std::vector<OmbraEngine::Vector3> oriPositions;
};
