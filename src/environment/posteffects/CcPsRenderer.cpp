/*
 * Offers a look-up table to the shaders of the scene through global shader values, and switches
 * their keywords from camera to camera. An enabled renderer publishes its table at every update,
 * and blends two into a render target first when lutBlend lies between the ends. The globals are
 * common to all renderers, so the last one to publish wins. Shared counts the enabled ones, and
 * its callback sets the keywords before a camera renders.
 */
#include "environment/posteffects/CcPsRenderer.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/RenderPass.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

namespace OmbraStandardAssets::CinematicEffects {

namespace {

constexpr int interfaceLayer = 5;
constexpr int tableWidth = PostEffectAssets::tableWidth, tableHeight = PostEffectAssets::tableHeight;

void setKeywords(bool corrects) {
    ShaderGlobals& globals = Shader::globals();
    // The opposite keyword goes off first, so that this never sets ON and OFF together. BLEND
    // stays off in both cases, since publish() hands out a single table that is already blended.
    globals.DisableKeyword(corrects ? "QX_PS_LUT_OFF" : "QX_PS_LUT_ON");
    globals.DisableKeyword("QX_PS_LUT_BLEND");
    globals.EnableKeyword(corrects ? "QX_PS_LUT_ON" : "QX_PS_LUT_OFF");
}

} // namespace

constinit TypeInfo CcPsRenderer::Type{
    describe<CcPsRenderer, ScriptBehaviour>("OmbraStandardAssets.CinematicEffects.CcPsRenderer")};

std::span<const Field> CcPsRenderer::fields() {
    static constexpr Field all[]{
        stored<&CcPsRenderer::lutTextureA>("_lutTextureA"),
        stored<&CcPsRenderer::lutTextureB>("_lutTextureB"),
        stored<&CcPsRenderer::lutAmount>("lutAmount"),
        stored<&CcPsRenderer::lutBlend>("lutBlend"),
    };
    return all;
}

CcPsRenderer::Shared::Shared() {
    RenderPass::current().beforeAnyCamera.add([this](Camera& camera) {
        if (m_enabledCount == 0 || camera.sceneNode()->layer() == interfaceLayer) return;
        const CcPsRenderer* own = camera.sceneNode()->GetComponent<CcPsRenderer>();
        const bool corrects = own && own->enabled() && own->lutAmount != 0;
        // An empty m_corrects differs from both true and false, so the first camera after
        // resetKeywords() sets the keywords in any case. After that only a change does.
        if (std::exchange(m_corrects, corrects) != corrects) setKeywords(corrects);
    });
}

void CcPsRenderer::Shared::resetKeywords() {
    setKeywords(false);
    m_corrects.reset();
}

void CcPsRenderer::OnEnable() {
    Shared& shared = enginePart<Shared>();
    // Counting comes before the component may switch itself off below, so that the decrement in
    // OnDisable has its match.
    if (shared.m_enabledCount++ == 0) shared.resetKeywords();
    if (lutTextureA || lutTextureB)
        publish();
    else
        setEnabled(false);
}

void CcPsRenderer::OnDisable() {
    Shared& shared = enginePart<Shared>();
    if (--shared.m_enabledCount > 0) return publish();
    shared.resetKeywords();
    dropBlendTarget();
}

void CcPsRenderer::publish() {
    static const PropertyId scaleOffset("qx_lut_scale_offset"), table("qx_lut_tex"), blend("qx_lut_blend");
    ShaderGlobals& globals = Shader::globals();
    globals.SetVector(scaleOffset, {1.0f / tableWidth, 1.0f / tableHeight, tableHeight - 1, lutAmount});
    if (lutBlend == 0 || lutBlend == 1)
        return globals.SetTexture(table, (lutBlend == 0 ? lutTextureA : lutTextureB).get());

    Material* blender = blendMaterial();
    if (!blender) return;
    // The blend shader moves from its source to _BaseTex as _Blend rises, and the source is B,
    // hence the inversion. A lutBlend of 0.25 gives a _Blend of 0.75, which is three quarters of A
    // and one of B.
    blender->SetFloat("_Blend", clamp01(1 - lutBlend));
    blender->SetTexture("_BaseTex", lutTextureA.get());
    Graphics::Blit(lutTextureB.get(), BlendedLutTexture(), *blender, 0);
    globals.SetTexture(table, blendTarget());
    globals.SetFloat(blend, 0);
}

Material* CcPsRenderer::blendMaterial() {
    if (m_blendMaterial) return m_blendMaterial.get();
    const std::optional<std::string>& path = enginePart<Shared>().blendShaderPath;
    Shader* shader = path ? Shader::Find(*path) : nullptr;
    // A miss isn't remembered, so the next call looks for the shader again.
    if (!shader) {
        Log::warning("Blend Shader == null");
        return nullptr;
    }
    m_blendMaterial = make<Material>(shader);
    return m_blendMaterial.get();
}

RenderTexture* CcPsRenderer::BlendedLutTexture() {
    if (!m_blended) {
        m_blended = make<RenderTexture>(tableWidth, tableHeight, 0);
        m_blended->setName("lut texture RT");
    }
    return m_blended.get();
}

void CcPsRenderer::dropBlendTarget() {
    Destroy(m_blended.get());
    setBlendTarget(nullptr);
}

} // namespace OmbraStandardAssets::CinematicEffects
