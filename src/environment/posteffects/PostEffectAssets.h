#pragma once

// The shaders and textures that the post effects bring along.
namespace OmbraStandardAssets::CinematicEffects::PostEffectAssets {

inline constexpr const char* bloomShader = "Hidden/Image Effects/Cinematic/TevBloom";
inline constexpr const char* blendShader = "Hidden/Image Effects/FogBlender";
inline constexpr const char* standardTable = "LUT_Standard_1024x32"; // leaves every colour as it is
inline constexpr const char* distortionTexture = "distortionTexture";

// A look-up table is a row of squares, one for each step of blue. In each, red runs right and green up.
inline constexpr int tableHeight = 32, tableWidth = tableHeight * tableHeight;

void add(); // to the running engine; each is made when it is asked for

} // namespace OmbraStandardAssets::CinematicEffects::PostEffectAssets
