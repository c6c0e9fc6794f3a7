/*
 * Draws bloom, colour correction and distortion over a camera's image as passes of one material.
 * OnRenderImage first rates where the sun stands, turns that and the settings into shader values,
 * and then either draws a single pass or blurs the image in smaller targets and combines the
 * result with the source. The methods pass values on through the public out fields and the
 * material, so followSun has to run before setThreshold. The settings record is shared, and a
 * missing table or distortion texture is filled into it.
 */
#include "environment/posteffects/BloomRenderer.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

#include <cmath>

using namespace OmbraEngine;

namespace OmbraStandardAssets::CinematicEffects {

namespace {

// The passes of the shader. Each that corrects colours is followed by the same for two tables.
enum Pass {
    // The spacing of these numbers is part of the arithmetic. Two tables add 1 to a correcting
    // pass, and distortion adds 9, the step from Combine to CombineAndDistort, so 7, 8 and 9
    // become 16, 17 and 18.
    Threshold = 0,
    FirstBlur = 3,
    SecondBlur = 4,
    LastBlur = 5,
    Combine = 7,
    CombineAndCorrect = 8,
    Correct = 10,
    Copy = 12,
    Distort = 13,
    CorrectAndDistort = 14,
    CombineAndDistort = 16,
};

constexpr float diagonal = 0.7071f;
constexpr Vector2 tapDirections[]{{-diagonal, -diagonal}, {0, -1}, {diagonal, -diagonal}, {-1, 0}, {1, 0},
                                  {-diagonal, diagonal},  {0, 1},  {diagonal, diagonal}};

float smoothStep(float t) { return t * t * (3 - 2 * t); }
// A width of 0 makes a hard edge, which is 1 as soon as the excess is above 0, and avoids the
// division by zero.
float fadeOver(float width, float excess) { return width != 0 ? clamp01(excess / width) : excess > 0; }
// At least 1, so that a target one pixel wide or high can still be halved.
int half(int pixels) { return std::max(pixels / 2, 1); }

Texture2D* loadTexture(std::string_view path) { return Engine::current().resources.Load<Texture2D>(path); }

} // namespace

constinit TypeInfo BloomRenderer::Type{
    describe<BloomRenderer, ScriptBehaviour>("OmbraStandardAssets.CinematicEffects.BloomRenderer")};

std::span<const Field> BloomRenderer::fields() {
    static constexpr Field all[]{
        stored<&BloomRenderer::currentSettings>("currentSettings"),
        stored<&BloomRenderer::sunLight>("sunLight"),
        stored<&BloomRenderer::shaderPath>("shaderPath"),
        stored<&BloomRenderer::standardLUTPath>("standardLUTPath"),
        stored<&BloomRenderer::distortionTexPath>("distortionTexPath"),
        stored<&BloomRenderer::rtFormat>("rtFormat"),
        stored<&BloomRenderer::distortionParams>("distortionParams"),
        stored<&BloomRenderer::distortionAnimParams>("distortionAnimParams"),
        stored<&BloomRenderer::ccDisabled>("ccDisabled"),
    };
    return all;
}

void BloomRenderer::Awake() {
    if (!currentSettings->distortionTex) currentSettings->distortionTex = loadTexture(distortionTexPath);
}

void BloomRenderer::OnEnable() {
    if (!m_standardTable) m_standardTable = loadTexture(standardLUTPath);
    if (!Shader::Find(shaderPath)) setEnabled(false);
}

void BloomRenderer::OnDisable() {
    // The next use makes a new material, which then takes up a shaderPath that changed in between.
    DestroyImmediate(m_material.get());
    m_material = Ref<Material>();
}

Material& BloomRenderer::material() {
    if (!m_material) m_material = make<Material>(Shader::Find(shaderPath));
    return *m_material;
}

void BloomRenderer::OnRenderImage(RenderTexture& source, RenderTexture* destination) {
    const Ref<BloomSettings> held = currentSettings;
    BloomSettings& settings = *held;
    const Camera* camera = sceneNode()->GetComponent<Camera>();
    const float aspectRatio = camera ? camera->aspectRatio() : 1;
    if (camera && sunLight)
        followSun(*camera, settings);
    else
        Log::warning(fmt::format(R"(BloomRenderer "{}" cannot find main light at scene "{}")",
                                 name().value_or(""), sceneNode()->scene().name()));

    const int width = half(source.width()), height = half(source.height());
    const bool corrects = !ccDisabled && settings.enableColorCC;
    const bool distorts = settings.enableDistortion && settings.distortionTex;
    setThreshold(settings, aspectRatio);
    setBlurTaps(settings, width, height);
    if (corrects) setCorrection(settings);
    if (distorts) setDistortion(settings);
    if (!settings.enableBloom)
        return Graphics::Blit(&source, destination, material(), singlePass(settings, corrects));

    const Ref<RenderTexture> bloom = blur(source, width, height);
    // This has to follow blur(), which uses _BaseTex for the inputs of its own stages.
    material().SetTexture("_BaseTex", &source);
    const int pass = corrects ? CombineAndCorrect + selectTables(settings) : Combine;
    Graphics::Blit(bloom.get(), destination, material(),
                   distorts ? pass + CombineAndDistort - Combine : pass);
    RenderTexture::ReleaseTemporary(bloom.get());
}

// The sun's bloom fades out as the sun leaves the view, and only then the ordinary one fades in.
void BloomRenderer::followSun(const Camera& camera, const BloomSettings& settings) {
    const Vector3 towardsSun = -sunLight->transform()->forward();
    posInScreen = camera.WorldToViewportPoint(camera.transform()->position() + towardsSun);
    const Vector3 seen = camera.worldToCameraMatrix().MultiplyVector(towardsSun);
    horAngle = angleBetween(Vector3{seen.x, 0, seen.z}, Vector3::forward());
    vertAngle = angleBetween(Vector3{0, seen.y, seen.z}, Vector3::forward());

    // With a fieldOfView of 60, an aspect ratio of 2 and an edgeFadeWidth of 25, the fade starts
    // at 60 degrees sideways and 30 upwards. Both 70 sideways and 35 upwards then count as an
    // excess of 10, a fade of 0.4, and the larger fade wins.
    const float edge = camera.fieldOfView / 2, aspectRatio = camera.aspectRatio();
    const float fade = std::max(fadeOver(settings.edgeFadeWidth, horAngle - edge * aspectRatio),
                                fadeOver(settings.edgeFadeWidth, (vertAngle - edge) * aspectRatio));
    // A sunRate of 1 passes the fade on as it is, and a sunRate of 0 gives 1, as if the sun were
    // away.
    outPrecent = 1 - (1 - fade) * settings.sunRate;

    // This runs from 0 to 2 with the handover at 1, where weight and outDirRate are both 0, so the
    // intensity passes through 0 there instead of jumping. With the default settings, an
    // outPrecent of 0.125 gives a weight of 0.5, an outDirRate of 0.84 and an outIntensity of
    // 0.46, while 0.75 gives 0.5, 0 and 0.25.
    const float away = 2 * clamp01(outPrecent);
    const float weight = away < 1 ? 1 - smoothStep(std::sqrt(away)) : smoothStep(away - 1);
    outDirRate = outHotSpotWeight = 1 - smoothStep(clamp01(away));
    outIntensity = weight * lerp(settings.bloomIntensity, settings.sunIntensity, outDirRate);
    outKnee = lerp(settings.bloomSoftKnee, settings.sunSoftKnee, outDirRate);
}

void BloomRenderer::setThreshold(const BloomSettings& settings, float aspectRatio) {
    outThreshold = clamp01(lerp(settings.bloomThresholdLinear, settings.sunThresholdLinear, outDirRate));
    // The small addend keeps 0.25 / knee finite when the threshold or outKnee is 0. A threshold of
    // 0.9 and an outKnee of 0.4 give a _Curve of about 0.54, 0.72 and 0.69.
    const float knee = outThreshold * outKnee + 0.00001f;
    Material& values = material();
    values.SetFloat("_Threshold", outThreshold);
    values.SetFloat("_dirRate", outDirRate);
    values.SetVector("_Curve", {outThreshold - knee, 2 * knee, 0.25f / knee, 0});
    values.SetVector("_Center_Size", {posInScreen.x, posInScreen.y, 1, 1 / aspectRatio});
    values.SetFloat("_RangeThreshold", settings.sunRangeThresholdLow);
    values.SetFloat("_RangeSmooth", clamp01(settings.sunRangeThresholdHi - settings.sunRangeThresholdLow));
    values.SetFloat("_Intensity", std::max(0.0f, outIntensity));
    values.SetFloat("_hotSpotMaskWeight", outHotSpotWeight);
}

void BloomRenderer::setBlurTaps(const BloomSettings& settings, int width, int height) {
    const auto shorter = static_cast<float>(std::min(width, height)),
               longer = static_cast<float>(std::max(width, height));
    const Vector2 step{settings.blurPixel / longer, settings.blurPixel / shorter};
    for (int i = 0; const Vector2 direction : tapDirections) {
        const Vector2 tap{step.x * direction.x, step.y * direction.y};
        // With a blurStepA of 0.985 the first factor falls from about 0.046 at tap 0 through 0 at
        // tap 3 to -0.059 at tap 7. With a blurStepB of 0.93 the second starts at 0 and falls to
        // about -0.40.
        const float first = std::pow(settings.blurStepA, static_cast<float>(i - 3)) - 1;
        const float second = std::pow(settings.blurStepB, static_cast<float>(i)) - 1;
        material().SetVector(fmt::format("_ScaleM1_{}", i), {first, first, tap.x, tap.y});
        material().SetVector(fmt::format("_ScaleM2_{}", i), {second, second, 2 * tap.x, 2 * tap.y});
        ++i;
    }
}

void BloomRenderer::setCorrection(BloomSettings& settings) {
    // The fallback is written to the shared record and stays there. It has to come before
    // selectTables and singlePass, which look at lutTexture.
    if (!settings.lutTexture) settings.lutTexture = m_standardTable;
    if (!settings.lutTexture) return;
    const auto width = static_cast<float>(settings.lutTexture->width());
    const auto height = static_cast<float>(settings.lutTexture->height());
    material().SetVector("_UserLutParams", {1 / width, 1 / height, height - 1, settings.lutAmount});
}

void BloomRenderer::setDistortion(const BloomSettings& settings) {
    Vector4 parameters = distortionParams;
    // The shader gets the inverse of z, with 1000 standing in when z is 0. Only the local copy
    // changes, so the next frame doesn't invert it again.
    parameters.z = parameters.z != 0 ? 1 / parameters.z : 1000;
    material().SetTexture("_DistortionTex", settings.distortionTex.get());
    material().SetVector("_DistortionParams", parameters);
    material().SetVector("_DistortionAniParams", distortionAnimParams);
}

// Gives what is added to the pass: 1 for two tables.
int BloomRenderer::selectTables(const BloomSettings& settings) {
    // Close to either end one table is enough: a lutBlend of 0.0005 takes lutTexture, 0.9995 takes
    // lutTextureB, and both give 0. At 0.3 both tables are set and the result is 1.
    const bool blends = settings.lutBlend > 0.001f && settings.lutBlend < 0.999f;
    const Ref<Texture2D>& first =
        blends || settings.lutBlend < 0.5f ? settings.lutTexture : settings.lutTextureB;
    material().SetTexture("_UserLutTex", first.get());
    if (blends) material().SetTexture("_UserLutTex2", settings.lutTextureB.get());
    if (blends || settings.enableBloom) material().SetFloat("_LutBlend", blends ? settings.lutBlend : 0);
    return blends;
}

int BloomRenderer::singlePass(const BloomSettings& settings, bool corrects) {
    if (!corrects) return settings.enableDistortion && settings.distortionTex ? Distort : Copy;
    if (!settings.lutTexture && !settings.lutTextureB) return Copy;
    return (settings.enableDistortion ? CorrectAndDistort : Correct) + selectTables(settings);
}

// Gives the last stage, which is still borrowed.
Ref<RenderTexture> BloomRenderer::blur(RenderTexture& source, int width, int height) {
    constexpr Pass stages[]{Threshold, FirstBlur, SecondBlur, SecondBlur, LastBlur};
    constexpr int firstSmallStage = 3;
    Ref<RenderTexture> input = &source;
    // A source of 1920 by 1080 is blurred at 960 by 540 in stages 0 to 2 and at 480 by 270 in
    // stages 3 and 4.
    for (int stage = 0; stage < std::ssize(stages); ++stage) {
        if (stage == firstSmallStage) width = half(width), height = half(height);
        const Ref<RenderTexture> output = RenderTexture::GetTemporary(width, height, 0, rtFormat);
        output->setName(fmt::format("bloom_{}_{}x{}", stage, width, height));
        if (stage > 0) material().SetTexture("_BaseTex", input.get());
        Graphics::Blit(input.get(), output.get(), material(), stages[stage]);
        // Each input goes back once the next stage is drawn, so no more than two targets are
        // borrowed at a time. Stage 0 reads the source, which belongs to the caller and must not
        // be released here.
        if (stage > 0) RenderTexture::ReleaseTemporary(input.get());
        input = output;
    }
    return input;
}

} // namespace OmbraStandardAssets::CinematicEffects
