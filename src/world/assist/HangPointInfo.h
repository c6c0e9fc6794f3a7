#pragma once

#include "engine/SceneNode.h"

namespace OmbraAssist {

// A place on a model where something can hang, such as a sword in a hand.
class HangPointInfo final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> name;
    Weak<OmbraEngine::SceneNode> hangObj;
    OmbraEngine::Vector3 offset, rotation; // the local position and Euler angles of what hangs there
};

} // namespace OmbraAssist
