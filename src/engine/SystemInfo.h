#pragma once

#include <string>

class TypeInfo;

namespace OmbraEngine {

// What machine this is, and what it can do.
struct SystemInfo {
    static TypeInfo Type;
    static SystemInfo ofThisMachine();

    std::string operatingSystem;
    int operatingSystemFamily = 3; // Linux
    std::string deviceModel;
    std::string deviceName;
    std::string deviceUniqueIdentifier;
    int deviceType = 3; // a desktop
    std::string processorType;
    int processorCount = 1;
    int processorFrequency = 0; // megahertz; 0 when the system doesn't say
    int systemMemorySize = 0;   // megabytes

    static constexpr const char* unsupportedIdentifier = "n/a"; // for texts that the system doesn't give

    // As the system reports it now.
    enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };
    BatteryStatus batteryStatus() const;
    float batteryLevel() const; // 0 to 1; -1 without a battery
    std::string powerSupplies = "/sys/class/power_supply";

    // Sensors and outputs.
    bool supportsAccelerometer = false, supportsGyroscope = false, supportsLocationService = false;
    bool supportsVibration = false, supportsAudio = false;

    // There is no graphics device. What the engine does by itself is said so: it keeps pixels, clears and
    // copies them, and runs image effects.
    std::string graphicsDeviceName = "None", graphicsDeviceVendor = unsupportedIdentifier;
    std::string graphicsDeviceVersion = unsupportedIdentifier;
    int graphicsDeviceType = 4; // none
    int graphicsDeviceID = 0, graphicsDeviceVendorID = 0;
    int graphicsMemorySize = 0, graphicsPixelFillrate = -1, graphicsShaderLevel = 0;
    int maxTextureSize = 16384, maxCubemapSize = 16384, supportedRenderTargetCount = 1;
    int copyTextureSupport = 0, npotSupport = 2; // any size will do
    int supportsStencil = 1, supportsMultisampledTextures = 0, supportsTextureWrapMirrorOnce = 0;
    bool graphicsUVStartsAtTop = false, graphicsMultiThreaded = false, usesReversedZBuffer = false;
    bool supportsVertexPrograms = false, supportsComputeShaders = false, supportsInstancing = false;
    bool supportsShadows = false, supportsRawShadowDepthSampling = false, supportsMotionVectors = false;
    bool supportsRenderTextures = true, supportsRenderToCubemap = true, supportsImageEffects = true;
    bool supports3DTextures = false, supports2DArrayTextures = false, supports3DRenderTextures = false;
    bool supportsCubemapArrayTextures = false, supportsSparseTextures = false;
    bool supportsAsyncCompute = false, supportsGPUFence = false;

    // All members of TextureFormat and of RenderTextureFormat; depths can't be blended.
    bool SupportsTextureFormat(int format) const { return format >= 0 && format <= 3; }
    bool SupportsRenderTextureFormat(int format) const { return format >= 0 && format <= 2; }
    bool SupportsBlendingOnRenderTextureFormat(int format) const { return format == 0 || format == 1; }
};

} // namespace OmbraEngine
