#pragma once

#include "engine/ScriptBehaviour.h"
#include "world/behaviours/KZBufferedMoveController.h"

// Plays the server's moves for a thing without an object component, such as one that a skill has thrown. It
// disables itself after a stop, and goes on at once with the next move.
class KZSubObjectMove final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void OnMove(OmbraEngine::Vector3 dest, std::uint32_t flags, int movedir, int usetime, float speed,
                int facedir);
    void Update() override;

private:
    BeginsAnew<KZBufferedMoveController> m_controller;
};
