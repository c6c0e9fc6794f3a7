#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Texture2D.h"
#include "environment/posteffects/PostEffectAssets.h"

namespace OmbraStandardAssets::CinematicEffects {

// Colour correction inside the shaders of the scene. It publishes its look-up table to all of them, and their
// keywords ask for it while the camera on its node renders. Without any table it switches itself off.
class CcPsRenderer final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // What all of them have in common, a part of the engine.
    class Shared {
    public:
        Shared();
        std::optional<std::string> blendShaderPath = PostEffectAssets::blendShader;

    private:
        friend class CcPsRenderer;
        void resetKeywords();

        int m_enabledCount = 0;
        std::optional<bool> m_corrects; // what the keywords were last told by a camera
    };

    Ref<OmbraEngine::Texture2D> lutTextureA, lutTextureB;
    float lutAmount = 0; // at 0 its camera corrects nothing
    float lutBlend = 0;  // from A to B

    OmbraEngine::RenderTexture* BlendedLutTexture(); // the blend target, which is made if there is none
    OmbraEngine::RenderTexture* blendTarget() const { return m_blended ? m_blended.get() : nullptr; }
    void setBlendTarget(OmbraEngine::RenderTexture* target) { m_blended = Ref(target); }

    void OnEnable() override;
    void Update() override { publish(); }
    void OnDisable() override;
    void OnDestroy() override { dropBlendTarget(); }

private:
    void publish();
    OmbraEngine::Material* blendMaterial();
    void dropBlendTarget();

    NotCopied<Ref<OmbraEngine::RenderTexture>> m_blended;
    NotCopied<Ref<OmbraEngine::Material>> m_blendMaterial;
};

} // namespace OmbraStandardAssets::CinematicEffects
