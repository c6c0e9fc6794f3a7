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

    // The graphics device: there is none, so all of it stays at nothing.
    std::string graphicsDeviceName, graphicsDeviceVendor, graphicsDeviceVersion;
    int graphicsDeviceType = 4; // none
    int graphicsDeviceID = 0, graphicsDeviceVendorID = 0;
    int graphicsMemorySize = 0, graphicsPixelFillrate = -1, graphicsShaderLevel = 0;
    int maxTextureSize = 0, maxCubemapSize = 0, supportedRenderTargetCount = 0;
    int copyTextureSupport = 0, npotSupport = 0;
    int supportsStencil = 0, supportsMultisampledTextures = 0, supportsTextureWrapMirrorOnce = 0;
    bool graphicsUVStartsAtTop = false, graphicsMultiThreaded = false, usesReversedZBuffer = false;
    bool supportsVertexPrograms = false, supportsComputeShaders = false, supportsInstancing = false;
    bool supportsShadows = false, supportsRawShadowDepthSampling = false, supportsMotionVectors = false;
    bool supportsRenderTextures = false, supportsRenderToCubemap = false, supportsImageEffects = false;
    bool supports3DTextures = false, supports2DArrayTextures = false, supports3DRenderTextures = false;
    bool supportsCubemapArrayTextures = false, supportsSparseTextures = false;
    bool supportsAsyncCompute = false, supportsGPUFence = false;

    bool SupportsTextureFormat(int /*format*/) const { return false; }
    bool SupportsRenderTextureFormat(int /*format*/) const { return false; }
    bool SupportsBlendingOnRenderTextureFormat(int /*format*/) const { return false; }
};

} // namespace OmbraEngine
