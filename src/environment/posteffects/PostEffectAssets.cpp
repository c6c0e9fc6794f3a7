/*
 * Registers the shaders and textures of the post effects with the engine, all of them made in
 * code. A declare function lists the properties of a shader and gives it a draw function, while a
 * texture is computed pixel by pixel from a colour function. The property names and pass numbers
 * have to match those that BloomRenderer and CcPsRenderer use.
 */
#include "environment/posteffects/PostEffectAssets.h"

#include "engine/Engine.h"
#include "engine/graphics/BuiltInAssets.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Material.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraStandardAssets::CinematicEffects::PostEffectAssets {

namespace {

// Nothing glows here: the passes that would add the bloom to the picture give the picture, the others copy.
void drawBloom(const Material& material, int pass, Texture* source, RenderTexture* destination) {
    // In passes 7 to 9 and 16 to 18 BloomRenderer gives the blurred bloom as the source and the
    // picture as _BaseTex.
    const bool combines = (pass >= 7 && pass <= 9) || pass >= 16;
    Graphics::Blit(combines ? material.GetTexture("_BaseTex") : source, destination);
}

void declareBloom(Shader& shader) {
    ShaderValues& properties = shader.properties;
    for (const char* name : {"_MainTex", "_BaseTex", "_UserLutTex", "_UserLutTex2", "_DistortionTex"})
        properties.SetTexture(name, nullptr);
    for (const char* name : {"_Threshold", "_dirRate", "_RangeThreshold", "_RangeSmooth", "_Intensity",
                             "_hotSpotMaskWeight", "_LutBlend"})
        properties.SetFloat(name, 0);
    for (const char* name :
         {"_Curve", "_Center_Size", "_UserLutParams", "_DistortionParams", "_DistortionAniParams"})
        properties.SetVector(name, {});
    for (int kernel = 1; kernel <= 2; ++kernel)
        for (int tap = 0; tap < 8; ++tap) properties.SetVector(fmt::format("_ScaleM{}_{}", kernel, tap), {});
    // The highest pass is 18, which combines, corrects with two tables and distorts: 8 + 1 + 9.
    shader.passCount = 19;
    shader.draw = drawBloom;
}

// From the source at "_Blend" 0 to "_BaseTex" at 1.
void drawBlend(const Material& material, int /*pass*/, Texture* source, RenderTexture* destination) {
    Surface& target = Graphics::current().surfaceOf(destination);
    Surface base;
    // The base takes the size of the target, so that its pixels line up with those it is blended
    // into.
    base.resize(target.width(), target.height());
    if (const Texture* texture = material.GetTexture("_BaseTex")) texture->drawInto(base);
    Graphics::Blit(source, destination);
    blend(target.write(), base.read(), material.GetFloat("_Blend"));
}

void declareBlend(Shader& shader) {
    shader.properties.SetTexture("_MainTex", nullptr);
    shader.properties.SetTexture("_BaseTex", nullptr);
    shader.properties.SetFloat("_Blend", 0);
    shader.draw = drawBlend;
}

void addTexture(const char* name, int width, int height, TextureWrapMode wrapMode,
                Color (*colorAt)(int x, int y)) {
    // The function keeps the name as a bare pointer, so it has to be a string that lives on, like
    // the constants that add() passes.
    Engine::current().resources.add(name, [=] {
        ColorImage picture(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) picture.at(x, y) = colorAt(x, y).toColor32();
        const Ref<Texture2D> texture = make<Texture2D>(std::move(picture));
        texture->setName(name);
        texture->wrapMode = wrapMode;
        return texture;
    });
}

Color sameColor(int x, int y) {
    // At x 100 and y 16, red is 4/31, green 16/31 and blue 3/31, since 100 is three squares of 32
    // and 4 more.
    const auto level = [](int step) { return static_cast<float>(step) / (tableHeight - 1); };
    return {level(x % tableHeight), level(y), level(x / tableHeight), 1};
}

constexpr int rippleLength = 64;
Color ripple(int x, int y) { // red and green say how far a pixel moves; a half is not at all
    // One full wave fits the texture, so it repeats without a seam: 0.5 at 0, 1 at 16, and 0 at
    // 48.
    const auto wave = [](int at) {
        return 0.5f + std::sin(toRadians(360.0f * static_cast<float>(at) / rippleLength)) / 2;
    };
    return {wave(y), wave(x), 0, 1};
}

} // namespace

void add() {
    enginePart<BuiltInAssets>().addShader(bloomShader, declareBloom);
    enginePart<BuiltInAssets>().addShader(blendShader, declareBlend);
    addTexture(standardTable, tableWidth, tableHeight, TextureWrapMode::Clamp, sameColor);
    addTexture(distortionTexture, rippleLength, rippleLength, TextureWrapMode::Repeat, ripple);
}

} // namespace OmbraStandardAssets::CinematicEffects::PostEffectAssets
