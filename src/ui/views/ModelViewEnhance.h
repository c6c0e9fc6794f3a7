#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraEngine::UI {

// The mouse wheel moves the camera of the model view on its node towards the model, and away from it.
class ModelViewEnhance final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float MaxCarmeraDistance = 2.3f, MinCarmeraDistance = 0.5f;

    void OnEnable() override { m_currentDistance = MaxCarmeraDistance; }
    void LateUpdate() override;

private:
    float m_currentDistance = 0;
};

} // namespace OmbraEngine::UI
