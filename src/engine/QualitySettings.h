#pragma once

#include "util/math/Vector.h"

#include <array>
#include <string>
#include <vector>

namespace OmbraEngine {

enum class AnisotropicFiltering { Off, PerTexture, ForcedOn };
enum class BlendWeights { OneBone = 1, TwoBones, FourBones = 4 };
enum class ShadowProjection { Close, Stable };
enum class ColorSpace { Gamma, Linear };

// How well the picture shall be drawn. All of it is only recorded.
struct QualityLevel {
    std::string name;
    int pixelLightCount = 4;
    int shadows = 2; // none, hard ones, soft ones too
    int shadowResolution = 2;
    int shadowCascades = 4;
    float shadowDistance = 150;
    ShadowProjection shadowProjection = ShadowProjection::Stable;
    int shadowmaskMode = 0;
    float shadowNearPlaneOffset = 3;
    float shadowCascade2Split = 1.0f / 3;
    Vector3 shadowCascade4Split{1.0f / 15, 3.0f / 15, 7.0f / 15};
    AnisotropicFiltering anisotropicFiltering = AnisotropicFiltering::PerTexture;
    BlendWeights blendWeights = BlendWeights::FourBones;
    float lodBias = 1;
    int masterTextureLimit = 0, maximumLODLevel = 0;
    int particleRaycastBudget = 256;
    bool softParticles = false, softVegetation = true;
    bool realtimeReflectionProbes = false, billboardsFaceCameraPosition = false;
    int vSyncCount = 0, maxQueuedFrames = 2, antiAliasing = 0;
    int asyncUploadTimeSlice = 2, asyncUploadBufferSize = 4; // milliseconds, megabytes
    float resolutionScalingFixedDPIFactor = 1;
};

// The levels of quality and the one in force, a part of the engine. Each level keeps what was set on it.
class QualitySettings {
public:
    static TypeInfo Type;
    static constexpr ColorSpace colorSpace = ColorSpace::Gamma;

    QualitySettings(); // at the highest level

    QualityLevel& current() { return m_levels[static_cast<std::size_t>(m_level)]; }
    std::vector<std::string> names() const;

    int GetQualityLevel() const { return m_level; }
    void SetQualityLevel(int index);
    void IncreaseLevel(); // these two stop at the ends
    void DecreaseLevel();

private:
    static constexpr int levelCount = 3;
    std::array<QualityLevel, levelCount> m_levels;
    int m_level = levelCount - 1;
};

} // namespace OmbraEngine
