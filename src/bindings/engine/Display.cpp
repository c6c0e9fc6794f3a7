#include "bindings/Via.h"
#include "engine/QualitySettings.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

template <auto Field> constexpr auto getScreen = getterOf<Field, &engine<&Engine::screen>>;
template <auto Field> constexpr auto setScreen = setterOf<Field, &engine<&Engine::screen>>;
template <auto Member> constexpr auto ofScreen = ofEngine<&Engine::screen, Member>;

template <auto Member> constexpr auto quality = ofPart<QualitySettings, Member>;
template <auto Field> constexpr auto read = getterOf<Field, quality<&QualitySettings::current>>;
template <auto Field> constexpr auto write = setterOf<Field, quality<&QualitySettings::current>>;

// No change of level is expensive here, so none is ever put off.
void SetQualityLevel(int index, bool) { enginePart<QualitySettings>().SetQualityLevel(index); }
void IncreaseLevel(bool) { enginePart<QualitySettings>().IncreaseLevel(); }
void DecreaseLevel(bool) { enginePart<QualitySettings>().DecreaseLevel(); }

} // namespace

ClassTable screen() {
    return Class<Screen>()
        .staticProperty<getScreen<&Screen::width>>("width")
        .staticProperty<getScreen<&Screen::height>>("height")
        .staticProperty<getScreen<&Screen::dpi>>("dpi")
        .staticProperty<ofScreen<&Screen::currentResolution>>("currentResolution")
        .staticProperty<getScreen<&Screen::resolutions>>("resolutions")
        .staticProperty<getScreen<&Screen::fullScreen>, setScreen<&Screen::fullScreen>>("fullScreen")
        .staticProperty<getScreen<&Screen::orientation>, setScreen<&Screen::orientation>>("orientation")
        .staticProperty<getScreen<&Screen::autorotateToPortrait>, setScreen<&Screen::autorotateToPortrait>>(
            "autorotateToPortrait")
        .staticProperty<getScreen<&Screen::autorotateToPortraitUpsideDown>,
                        setScreen<&Screen::autorotateToPortraitUpsideDown>>("autorotateToPortraitUpsideDown")
        .staticProperty<getScreen<&Screen::autorotateToLandscapeLeft>,
                        setScreen<&Screen::autorotateToLandscapeLeft>>("autorotateToLandscapeLeft")
        .staticProperty<getScreen<&Screen::autorotateToLandscapeRight>,
                        setScreen<&Screen::autorotateToLandscapeRight>>("autorotateToLandscapeRight")
        .staticProperty<getScreen<&Screen::sleepTimeout>, setScreen<&Screen::sleepTimeout>>("sleepTimeout")
        .staticProperty<ofScreen<&Screen::lockCursor>, ofScreen<&Screen::setLockCursor>>("lockCursor")
        .function<ofScreen<&Screen::SetResolution>>("SetResolution");
}

ClassTable resolution() {
    return Class<Resolution>()
        .field<&Resolution::width>("width")
        .field<&Resolution::height>("height")
        .field<&Resolution::refreshRate>("refreshRate");
}

ClassTable qualitySettings() {
    using Level = QualityLevel;
    return Class<QualitySettings>()
        .staticProperty<quality<&QualitySettings::names>>("names")
        .staticProperty<read<&Level::shadowCascade4Split>, write<&Level::shadowCascade4Split>>(
            "shadowCascade4Split")
        .staticProperty<read<&Level::anisotropicFiltering>, write<&Level::anisotropicFiltering>>(
            "anisotropicFiltering")
        .staticProperty<read<&Level::maxQueuedFrames>, write<&Level::maxQueuedFrames>>("maxQueuedFrames")
        .staticProperty<read<&Level::blendWeights>, write<&Level::blendWeights>>("blendWeights")
        .staticProperty<quality<&QualitySettings::GetQualityLevel>,
                        quality<&QualitySettings::SetQualityLevel>>("currentLevel")
        .staticProperty<read<&Level::pixelLightCount>, write<&Level::pixelLightCount>>("pixelLightCount")
        .staticProperty<read<&Level::shadows>, write<&Level::shadows>>("shadows")
        .staticProperty<read<&Level::shadowProjection>, write<&Level::shadowProjection>>("shadowProjection")
        .staticProperty<read<&Level::shadowCascades>, write<&Level::shadowCascades>>("shadowCascades")
        .staticProperty<read<&Level::shadowDistance>, write<&Level::shadowDistance>>("shadowDistance")
        .staticProperty<read<&Level::shadowResolution>, write<&Level::shadowResolution>>("shadowResolution")
        .staticProperty<read<&Level::shadowmaskMode>, write<&Level::shadowmaskMode>>("shadowmaskMode")
        .staticProperty<read<&Level::shadowNearPlaneOffset>, write<&Level::shadowNearPlaneOffset>>(
            "shadowNearPlaneOffset")
        .staticProperty<read<&Level::shadowCascade2Split>, write<&Level::shadowCascade2Split>>(
            "shadowCascade2Split")
        .staticProperty<read<&Level::lodBias>, write<&Level::lodBias>>("lodBias")
        .staticProperty<read<&Level::masterTextureLimit>, write<&Level::masterTextureLimit>>(
            "masterTextureLimit")
        .staticProperty<read<&Level::maximumLODLevel>, write<&Level::maximumLODLevel>>("maximumLODLevel")
        .staticProperty<read<&Level::particleRaycastBudget>, write<&Level::particleRaycastBudget>>(
            "particleRaycastBudget")
        .staticProperty<read<&Level::softParticles>, write<&Level::softParticles>>("softParticles")
        .staticProperty<read<&Level::softVegetation>, write<&Level::softVegetation>>("softVegetation")
        .staticProperty<read<&Level::vSyncCount>, write<&Level::vSyncCount>>("vSyncCount")
        .staticProperty<read<&Level::antiAliasing>, write<&Level::antiAliasing>>("antiAliasing")
        .staticProperty<read<&Level::asyncUploadTimeSlice>, write<&Level::asyncUploadTimeSlice>>(
            "asyncUploadTimeSlice")
        .staticProperty<read<&Level::asyncUploadBufferSize>, write<&Level::asyncUploadBufferSize>>(
            "asyncUploadBufferSize")
        .staticProperty<read<&Level::realtimeReflectionProbes>, write<&Level::realtimeReflectionProbes>>(
            "realtimeReflectionProbes")
        .staticProperty<read<&Level::billboardsFaceCameraPosition>,
                        write<&Level::billboardsFaceCameraPosition>>("billboardsFaceCameraPosition")
        .staticProperty<read<&Level::resolutionScalingFixedDPIFactor>,
                        write<&Level::resolutionScalingFixedDPIFactor>>("resolutionScalingFixedDPIFactor")
        .readOnlyStaticField<&QualitySettings::colorSpace>("desiredColorSpace")
        .readOnlyStaticField<&QualitySettings::colorSpace>("activeColorSpace")
        .function<quality<&QualitySettings::GetQualityLevel>>("GetQualityLevel")
        .function<&SetQualityLevel>("SetQualityLevel")
        .function<quality<&QualitySettings::SetQualityLevel>>("SetQualityLevel_2")
        .function<&IncreaseLevel>("IncreaseLevel")
        .function<quality<&QualitySettings::IncreaseLevel>>("IncreaseLevel_2")
        .function<&DecreaseLevel>("DecreaseLevel")
        .function<quality<&QualitySettings::DecreaseLevel>>("DecreaseLevel_2");
}

} // namespace Bindings
