#pragma once

#include "effects/BonePath.h"
#include "effects/EndsWithEffect.h"
#include "engine/ScriptBehaviour.h"
#include "engine/Transform.h"
#include "engine/graphics/Material.h"
#include "engine/rendering/Camera.h"
#include "util/math/AnimationCurve.h"
#include "util/math/GradientWrapper.h"

class FxLinkingEffectDrawCall;

// A beam: a ribbon that faces the camera and reaches from an origin to a target. It grows from one end, waves
// and flickers while it plays, and shrinks when it is stopped. A FxLinkingEffectMan drives it, and it writes
// its points into the draw call of its material, which also sees its fade-out through.
class FxLinkingEffect final : public OmbraEngine::ScriptBehaviour, public EndsWithEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Vector2 = OmbraEngine::Vector2;
    using Vector3 = OmbraEngine::Vector3;
    using Transform = OmbraEngine::Transform;
    using Curve = OwnRef<OmbraEngine::AnimationCurve>;
    static constexpr int mostSegments = 10000;

    // How it looks at a moment, counted from the end of its delay.
    struct AnimationSetting {
        static std::span<const Field> fields();
        // How far a time has come from one to the other; -1 when it lies beyond.
        static float GetFrameRatio(const AnimationSetting& previous, const AnimationSetting& current,
                                   float time);

        float time = 0;
        Vector2 uvTiling{1, 1}, uvOffset;
        GradientWrapper vertexColorGradient;
    };

    // A sine wave that runs along it.
    struct WaveSetting {
        static std::span<const Field> fields();
        float speed = 1, period = 0, phase = 0;
    };

    // A point of the ribbon.
    struct SEGMENT_DATA {
        Vector3 originPos;                // on the path
        float accumulateLen = 0;          // the way there
        Vector3 pos;                      // with waves and turbulence
        Vector3 forward, up;              // along the path, and across the ribbon
        float delay = 0, life_remain = 0; // the seconds until it shows, and those it stays in a fade-out
        Vector3 v1, v2;                   // its two edges
        float u = 0, startV = 0, endV = 0;
        float posRatio = 0, waveFactor = 0, turbulenceFactor = 0;
        OmbraEngine::Color32 color;

        bool isVisible() const { return delay <= 0 && life_remain >= 0; }
    };

    // ---- What its author sets
    Ref<OmbraEngine::Material> material;
    Weak<OmbraEngine::SceneNode> m_headAttachObj, m_tailAttachObj; // ride on the first and last visible point
    std::vector<Vector3> m_oriCtrlPoints;                          // the shape of its path
    bool useOriginDirection = false; // instead, it is thrown along the origin's forward direction
    int numSegments = 3;
    float minChangingThreshold = 0.01f; // the square of the least move of an end that it follows
    float m_duration = 10, m_delayTime = 0;
    bool m_loop = true;
    Curve waveFactorCurve = emptyCurve(), turbulenceFactorCurve = emptyCurve(), widthCurve = emptyCurve();
    float randomFreq = 30; // how often in a second the waves move on and the turbulence is drawn anew
    std::vector<AnimationSetting> animSettings;
    std::vector<WaveSetting> waveSettings;
    float fadeSpeed = 10; // in units a second; both times follow from it when both ends are known
    float fadeInTime = 0.3f, fadeOutTime = 0.3f;
    bool reverseFadeIn = false, reverseFadeOut = false;

    // ---- Playing. Without a camera or a material nothing happens.
    void Play();
    void Stop(bool isDestroy);
    void Clear(bool isDestroy); // the ribbon vanishes at once, or else fades out
    bool IsPlaying() const { return m_ribbon.isPlaying; }
    bool IsFadingIn() const { return m_ribbon.isFadingIn && lastToFade(reverseFadeIn).delay > 0; }
    bool IsFadingOut() const { return m_ribbon.isFadingOut && lastToFade(reverseFadeOut).life_remain > 0; }
    const std::vector<SEGMENT_DATA>& segmentData() const { return m_ribbon.points; }
    const BonePath& path() const { return m_ribbon.path; }

    // The camera that all beams face. Until one is set, the main camera.
    static void SetCurrentCamera(OmbraEngine::Camera* camera);

    // An end that is missing at Play becomes a node below this one. Null is ignored.
    Transform* GetStartTransform() const { return m_oriTrans.get(); }
    Transform* GetEndTransform() const { return m_targetTrans.get(); }
    void SetStartTransform(Transform* origin);
    void SetEndTransform(Transform* target);
    bool IsStartTransformActive() const;
    bool IsEndTransformActive() const;

    // ---- The steps of a frame
    bool UpdatePlayTime(float deltaTime); // whether new turbulence is due
    bool IsOriginOrTargetMove();          // if so, the path has followed
    void UpdateSegmentData();             // the edges
    void UpdateSegmentPositions(bool nextRandomFrame);
    void RenderSegmentData();
    bool DrawFadeOut(float deltaTime); // false at its end

    // ---- For authors. A list keeps its last entry, and the path two points.
    int GetControlPointCount() const { return static_cast<int>(m_oriCtrlPoints.size()); }
    Vector3 GetControlPoint(int index) const;
    void SetControlPoint(int index, Vector3 position);
    void AddControlPoint(int index); // doubles it
    void RemoveControlPoint(int index);
    void CreateInitialCtrlPoints() { m_oriCtrlPoints = {{0, 0, 0}, {0, 0, 5}}; }
    void SetSegmentNum(int count) { numSegments = count; } // a ribbon that plays ends at its next refresh
    void AddUVSetting() { animSettings.emplace_back(); }
    void RemoveUVSetting();
    void AddWaveSetting() { waveSettings.emplace_back(); }
    void RemoveWaveSetting();
    bool IsUVNeedUpdate() const { return animSettings.size() > 1; }
    void RefreshMesh();
    static Vector3 GetRandomUnitPerpendicular(Vector3 direction);

    // Only kept: nothing here reads them.
    float randomScale = 1, randomPeriod = 1, randomPhase = 0, startWidth = 1, endWidth = 1;
    float m_smoothLevel = 0.1f, gravityAcceleration = 9.8f, gizmosSize = 0.25f;
    int childHideFlags = HideInHierarchy;
    static inline float minLODDist = 10, maxLODDist = 50, minLODFov = 10, minVertDistMultiplier = 5;
    static inline float _lodDistCo = 0.1f;
    static void SetLodInfo(float minDistance, float maxDistance, float minFov, float vertDistMultiplier);

    void OnDisable() override { Stop(false); }
    void endWithEffect() override;

protected:
    void letGo() override;

private:
    static Curve emptyCurve() { return make<OmbraEngine::AnimationCurve>(); }
    static inline Weak<OmbraEngine::Camera> curCam;

    // FxLinkingEffect.cpp: its life
    bool checkShape() const;
    float timeFromEndToEnd() const;
    const SEGMENT_DATA& lastToFade(bool reversed) const;
    void UpdateDisplaySetting();
    void show(const AnimationSetting& from, const AnimationSetting& to, float ratio);

    // FxLinkingEffectPoints.cpp: its geometry
    void InitBoneData();
    Transform* makeEnd(const char* name, Vector3 place);
    void UpdateBonePositions(Vector3 origin, Vector3 target);
    void InitSegmentData();
    void layOutPoints();
    bool checkPoints();
    float GetSegmentPosRatio(std::size_t index) const;
    Vector3 directionAt(std::size_t index) const;
    void faceCamera();
    void UpdateSegmentDataDetail(SEGMENT_DATA& point) const;
    float CalcCurrentWaveOffset(const SEGMENT_DATA& point) const;
    void GenerateRandomSegments(std::size_t begin, std::size_t end);
    void UpdateAttachObjects();
    static bool isOffScreen(Vector3 oneEnd, Vector3 otherEnd);

    Weak<Transform> m_oriTrans, m_targetTrans;

    struct DisplaySetting { // between two of the settings
        Vector2 uvTiling{1, 1}, uvOffset;
        Ref<OmbraEngine::Gradient> vertexColorGradient, nextVertexColorGradient;
        float lerpRatio = 0;
    };
    struct Ribbon {
        std::vector<Weak<OmbraEngine::SceneNode>> ownEnds; // that were missing
        BonePath path;
        std::vector<SEGMENT_DATA> points; // none, or one more than there are segments
        Weak<FxLinkingEffectDrawCall> drawCall;
        DisplaySetting display;
        bool isPlaying = false, isFadingIn = false, isFadingOut = false; // none of them without points
        double playTime = 0, prePlayTime = 0; // now, and at the last refresh of the positions
        float deltaTime = 0, nextRandomTime = 0;
    };
    NotCopied<Ribbon> m_ribbon;
};
