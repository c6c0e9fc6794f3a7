#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/CameraListener.h"

namespace OmbraEngine::UI {

// Keeps the world's fog, and the tuning of its lightmaps, away from the camera on its node.
class ModelViewCamera final : public ScriptBehaviour, public CameraListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void OnPreRender() override;
    void OnPostRender() override; // "TEV_ALTITUDE_FOG_OFF" stays on, unless that fog was on before

private:
    float m_defaultLightmapMultiply = 0, m_defaultLightmapContrast = 0;
    bool m_isAltitudeFogOn = false, m_isFogEnabled = false;
};

} // namespace OmbraEngine::UI
