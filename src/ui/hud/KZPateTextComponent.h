#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/Transform.h"

class HUDText2;
class HUDTextItem;

namespace OmbraEngine {
class Camera;
}

// Shows floating texts over the head of the character on its node. For as long as it has any, it borrows a
// HUDText2 from a pool that all characters share, and keeps that over the head.
class KZPateTextComponent final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static Weak<OmbraEngine::Camera> gameCamera;
    static Weak<OmbraEngine::Transform> hudRoot; // has the canvas that the texts stand on

    // How high above a character its texts may be. Nearer than that distance the upper limit sinks.
    static inline float maxHeight = 3, minHeight = 1, maxHeightDistance = 10;
    static inline int hostSortingOrder = 0, nonhostSortingOrder = 0; // 0: that of the root

    OmbraEngine::Vector3 delatPos{0, 2, 0}; // from the character to its texts
    float objRadius = 0;                    // only kept for the scripts
    bool isHost = false; // the player's own character has a canvas for its texts, and keeps what it borrowed

    void SetHudTextString2(const HUDTextItem& item); // throws without a hudRoot
    void HoldOnCurPos(); // the texts stay where the character is now, until the next one comes

    static void ClearCache();       // destroys what waits in the pool
    static void ClearStaticState(); // of the heights and orders it resets only maxHeight

    void LateUpdate() override;
    void OnDisable() override { ReleaseHudText(); }

private:
    void AddHudText();
    void ReleaseHudText();
    OmbraEngine::Vector3 anchor() const;
    void sayFarewell() override;

    struct State {
        Weak<HUDText2> hudText;
        std::optional<OmbraEngine::Vector3> fixedPos;
    };
    NotCopied<State> m_state;
};
