#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

namespace OmbraEngine::UI {

// Holds the panel that was generated into a screen when that was made.
class SubPanel final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    void Clear(); // destroys it at once

    std::string panelGUID;
    bool generated = false;
    Weak<SceneNode> panelInstance;
};

} // namespace OmbraEngine::UI
