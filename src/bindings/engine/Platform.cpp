/*
 * Builds the Lua class tables for the engine's clock and for the facts about the machine. Getters
 * in both go through read, which fetches a member from one part of the engine and narrows doubles
 * to float. The few clock values that scripts may change go through set, which checks the number
 * before storing it in the same field. Questions about texture formats bypass read, as they carry
 * an argument.
 */
#include "bindings/Via.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// Scripts know all times in single precision.
template <auto Part, auto Member> auto read() {
    // std::invoke accepts a data member as well as a member function without arguments, so one
    // template serves both kinds. The local is const, which is why the test below compares with
    // const double: plain double would never match, and doubles would go out unnarrowed. Narrowing
    // costs precision as a clock grows: near 100000 neighbouring floats lie about 0.0078 apart, so
    // 100000.001 reads as 100000. Types other than double are returned unchanged.
    const auto value = std::invoke(Member, engine<Part>());
    if constexpr (std::same_as<decltype(value), const double>)
        return static_cast<float>(value);
    else
        return value;
}

// A pointer to the finished getter, which lets the rows name it without an ampersand and lets set
// deduce its parameter type from it.
template <auto Member> constexpr auto clock = &read<&Engine::time, Member>;
// Shares read with the clock, so a double among the machine's facts would be narrowed as well.
template <auto Member> constexpr auto machine = &read<&Engine::systemInfo, Member>;
// read has no place for arguments, so the functions that are asked about a format are bound
// through ofEngine instead.
template <auto Member> constexpr auto supports = ofEngine<&Engine::systemInfo, Member>;

// The parameter has the type that the getter returns, so a double field is written as a float and
// reads back as the same float. For such a field 0.02 is stored as about 0.0199999996, and
// narrowing that again gives the float the script passed in.
template <auto Field> void set(decltype(clock<Field>()) value) {
    // Both tests are needed: NaN compares false with everything, so value < 0 alone would let it
    // through, and infinity is not below zero either. Zero passes, so a timeScale of 0 is
    // accepted, while -0.5 throws. The throw comes before the assignment, so a refused value
    // leaves the old one in place.
    if (!std::isfinite(value) || value < 0) // the clock would never go on
        throw ArgumentOutOfRangeException("value", "it must be a number from 0 on");
    // This works with data members only. If a Time member became a function, read would still
    // compile for it but set would not.
    Engine::current().time.*Field = value;
}

bool inFixedTimeStep() { return false; }
// The constant is static, so there is no member pointer for read to apply to an engine object;
// this function gives the row something to call.
std::string unsupportedIdentifier() { return SystemInfo::unsupportedIdentifier; }

} // namespace

ClassTable time() {
    // Just five rows have a setter: fixedDeltaTime, maximumDeltaTime, maximumParticleDeltaTime,
    // timeScale and captureFramerate. A new writable row must name the same field in clock and in
    // set, or scripts would read one value and change another.
    return Class<Time>()
        .staticProperty<clock<&Time::time>>("time")
        .staticProperty<clock<&Time::timeSinceLevelLoad>>("timeSinceLevelLoad")
        .staticProperty<clock<&Time::deltaTime>>("deltaTime")
        .staticProperty<clock<&Time::fixedTime>>("fixedTime")
        .staticProperty<clock<&Time::unscaledTime>>("unscaledTime")
        .staticProperty<clock<&Time::fixedUnscaledTime>>("fixedUnscaledTime")
        .staticProperty<clock<&Time::unscaledDeltaTime>>("unscaledDeltaTime")
        .staticProperty<clock<&Time::fixedUnscaledDeltaTime>>("fixedUnscaledDeltaTime")
        .staticProperty<clock<&Time::fixedDeltaTime>, &set<&Time::fixedDeltaTime>>("fixedDeltaTime")
        .staticProperty<clock<&Time::maximumDeltaTime>, &set<&Time::maximumDeltaTime>>("maximumDeltaTime")
        .staticProperty<clock<&Time::smoothDeltaTime>>("smoothDeltaTime")
        .staticProperty<clock<&Time::maximumParticleDeltaTime>, &set<&Time::maximumParticleDeltaTime>>(
            "maximumParticleDeltaTime")
        .staticProperty<clock<&Time::timeScale>, &set<&Time::timeScale>>("timeScale")
        .staticProperty<clock<&Time::realtimeSinceStartup>>("realtimeSinceStartup")
        .staticProperty<clock<&Time::frameCount>>("frameCount")
        .staticProperty<clock<&Time::renderedFrameCount>>("renderedFrameCount")
        .staticProperty<clock<&Time::captureFramerate>, &set<&Time::captureFramerate>>("captureFramerate")
        .staticProperty<&inFixedTimeStep>("inFixedTimeStep");
}

ClassTable systemInfo() {
    // No row here has a setter. The getters fetch their value on every read and keep nothing, so a
    // script that polls batteryLevel sees whatever the engine holds at that moment. A new fact
    // needs only a machine row if it is a field or a function without arguments, and a supports
    // row if it takes some.
    return Class<SystemInfo>()
        .staticProperty<machine<&SystemInfo::batteryLevel>>("batteryLevel")
        .staticProperty<machine<&SystemInfo::batteryStatus>>("batteryStatus")
        .staticProperty<machine<&SystemInfo::operatingSystemFamily>>("operatingSystemFamily")
        .staticProperty<machine<&SystemInfo::graphicsDeviceType>>("graphicsDeviceType")
        .staticProperty<machine<&SystemInfo::copyTextureSupport>>("copyTextureSupport")
        .staticProperty<machine<&SystemInfo::npotSupport>>("npotSupport")
        .staticProperty<machine<&SystemInfo::deviceType>>("deviceType")
        .staticProperty<machine<&SystemInfo::processorFrequency>>("processorFrequency")
        .staticProperty<machine<&SystemInfo::processorCount>>("processorCount")
        .staticProperty<machine<&SystemInfo::systemMemorySize>>("systemMemorySize")
        .staticProperty<machine<&SystemInfo::graphicsMemorySize>>("graphicsMemorySize")
        .staticProperty<machine<&SystemInfo::graphicsDeviceID>>("graphicsDeviceID")
        .staticProperty<machine<&SystemInfo::graphicsDeviceVendorID>>("graphicsDeviceVendorID")
        .staticProperty<machine<&SystemInfo::graphicsShaderLevel>>("graphicsShaderLevel")
        .staticProperty<machine<&SystemInfo::graphicsPixelFillrate>>("graphicsPixelFillrate")
        .staticProperty<machine<&SystemInfo::supportedRenderTargetCount>>("supportedRenderTargetCount")
        .staticProperty<machine<&SystemInfo::supportsMultisampledTextures>>("supportsMultisampledTextures")
        .staticProperty<machine<&SystemInfo::supportsTextureWrapMirrorOnce>>("supportsTextureWrapMirrorOnce")
        .staticProperty<machine<&SystemInfo::supportsStencil>>("supportsStencil")
        .staticProperty<machine<&SystemInfo::maxTextureSize>>("maxTextureSize")
        .staticProperty<machine<&SystemInfo::maxCubemapSize>>("maxCubemapSize")
        .staticProperty<machine<&SystemInfo::operatingSystem>>("operatingSystem")
        .staticProperty<machine<&SystemInfo::processorType>>("processorType")
        .staticProperty<machine<&SystemInfo::graphicsDeviceName>>("graphicsDeviceName")
        .staticProperty<machine<&SystemInfo::graphicsDeviceVendor>>("graphicsDeviceVendor")
        .staticProperty<machine<&SystemInfo::graphicsDeviceVersion>>("graphicsDeviceVersion")
        .staticProperty<machine<&SystemInfo::deviceUniqueIdentifier>>("deviceUniqueIdentifier")
        .staticProperty<machine<&SystemInfo::deviceName>>("deviceName")
        .staticProperty<machine<&SystemInfo::deviceModel>>("deviceModel")
        .staticProperty<machine<&SystemInfo::graphicsUVStartsAtTop>>("graphicsUVStartsAtTop")
        .staticProperty<machine<&SystemInfo::supportsVertexPrograms>>("supportsVertexPrograms")
        .staticProperty<machine<&SystemInfo::graphicsMultiThreaded>>("graphicsMultiThreaded")
        .staticProperty<machine<&SystemInfo::supportsShadows>>("supportsShadows")
        .staticProperty<machine<&SystemInfo::supportsRawShadowDepthSampling>>(
            "supportsRawShadowDepthSampling")
        .staticProperty<machine<&SystemInfo::supportsRenderTextures>>("supportsRenderTextures")
        .staticProperty<machine<&SystemInfo::supportsMotionVectors>>("supportsMotionVectors")
        .staticProperty<machine<&SystemInfo::supportsRenderToCubemap>>("supportsRenderToCubemap")
        .staticProperty<machine<&SystemInfo::supportsImageEffects>>("supportsImageEffects")
        .staticProperty<machine<&SystemInfo::supports3DTextures>>("supports3DTextures")
        .staticProperty<machine<&SystemInfo::supports2DArrayTextures>>("supports2DArrayTextures")
        .staticProperty<machine<&SystemInfo::supports3DRenderTextures>>("supports3DRenderTextures")
        .staticProperty<machine<&SystemInfo::supportsCubemapArrayTextures>>("supportsCubemapArrayTextures")
        .staticProperty<machine<&SystemInfo::supportsComputeShaders>>("supportsComputeShaders")
        .staticProperty<machine<&SystemInfo::supportsInstancing>>("supportsInstancing")
        .staticProperty<machine<&SystemInfo::supportsSparseTextures>>("supportsSparseTextures")
        .staticProperty<machine<&SystemInfo::usesReversedZBuffer>>("usesReversedZBuffer")
        .staticProperty<machine<&SystemInfo::supportsAccelerometer>>("supportsAccelerometer")
        .staticProperty<machine<&SystemInfo::supportsGyroscope>>("supportsGyroscope")
        .staticProperty<machine<&SystemInfo::supportsLocationService>>("supportsLocationService")
        .staticProperty<machine<&SystemInfo::supportsVibration>>("supportsVibration")
        .staticProperty<machine<&SystemInfo::supportsAudio>>("supportsAudio")
        .staticProperty<machine<&SystemInfo::supportsAsyncCompute>>("supportsAsyncCompute")
        .staticProperty<machine<&SystemInfo::supportsGPUFence>>("supportsGPUFence")
        .staticProperty<&unsupportedIdentifier>("unsupportedIdentifier")
        .function<supports<&SystemInfo::SupportsTextureFormat>>("SupportsTextureFormat")
        .function<supports<&SystemInfo::SupportsRenderTextureFormat>>("SupportsRenderTextureFormat")
        .function<supports<&SystemInfo::SupportsBlendingOnRenderTextureFormat>>(
            "SupportsBlendingOnRenderTextureFormat");
}

} // namespace Bindings
