/*
 * Runs the beams of an effect frame by frame. Callers set the ends and call Play; Update then
 * advances the playing beams, refreshes their points and edges if something has changed, and has
 * them pass the result on for drawing. All managers share one watched camera, while each remembers
 * for itself where it last saw that camera.
 */
#include "effects/FxLinkingEffectMan.h"

#include "effects/FxLOD.h"
#include "engine/Engine.h"
#include "host/StopGameCleaner.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo FxLinkingEffectMan::Type{
    describe<FxLinkingEffectMan, ScriptBehaviour>("FxLinkingEffectMan")};

namespace {

constexpr float leastCameraMove = 0.1f;

Weak<Camera> watchedCamera;
const bool camerasAreRegistered = StopGameCleaner::Register([] {
    watchedCamera = nullptr;
    FxLinkingEffect::SetCurrentCamera(nullptr);
});

} // namespace

std::span<const Field> FxLinkingEffectMan::fields() {
    static constexpr Field all[]{stored<&FxLinkingEffectMan::m_allLinkingEffects>("m_allLinkingEffects")};
    return all;
}

void FxLinkingEffectMan::SetCurrentCamera(Camera* camera) { watchedCamera = camera; }

// By index: a part moves nodes, and whoever hears of that may replace the list.
template <class Step> void FxLinkingEffectMan::forEachPart(Step step) {
    for (std::size_t i = 0; i < m_allLinkingEffects.size(); ++i)
        if (FxLinkingEffect* part = m_allLinkingEffects[i].get()) step(*part);
}

void FxLinkingEffectMan::SetLinkingTransforms(Transform* origin, Transform* target) {
    forEachPart([&](FxLinkingEffect& part) {
        part.SetStartTransform(origin);
        part.SetEndTransform(target);
    });
}

void FxLinkingEffectMan::SetLinkingFadeSpeed(float speed) {
    forEachPart([&](FxLinkingEffect& part) { part.fadeSpeed = speed; });
}

void FxLinkingEffectMan::Play() {
    forEachPart([](FxLinkingEffect& part) {
        if (part.enabled()) part.Play();
    });
}

void FxLinkingEffectMan::Stop(bool isDestroy) {
    forEachPart([&](FxLinkingEffect& part) {
        if (part.enabled()) part.Stop(isDestroy);
    });
    if (FxLOD* lod = sceneNode()->GetComponent<FxLOD>()) lod->Stop();
}

void FxLinkingEffectMan::Start() {
    if (!watchedCamera) watchedCamera = Camera::main();
}

bool FxLinkingEffectMan::cameraHasMoved() {
    const Vector3 position = watchedCamera->transform()->position();
    // preCamPos changes only with a move that counts, so small steps add up: two of 0.06 the same
    // way pass 0.1 at the second. The negated test treats a NaN distance as no move.
    if (!(distanceBetween(position, preCamPos) > leastCameraMove)) return false;
    preCamPos = position;
    return true;
}

void FxLinkingEffectMan::Update() {
    if (!watchedCamera) {
        watchedCamera = Camera::main();
        if (!watchedCamera) return Stop(true);
        FxLinkingEffect::SetCurrentCamera(watchedCamera.get());
    }
    const float deltaTime = Engine::current().time.deltaTime;
    // Asked once for all parts, since a second call in the same frame would find the new position
    // already stored.
    const bool viewChanged = cameraHasMoved();
    bool hasEnds = true;
    forEachPart([&](FxLinkingEffect& part) {
        if (!hasEnds || !part.IsPlaying()) return;
        hasEnds = part.IsStartTransformActive() && part.IsEndTransformActive();
        // Stops the other parts too; hasEnds then makes the rest of this loop pass them by.
        if (!hasEnds) return Stop(true);
        const bool turbulenceIsDue = part.UpdatePlayTime(deltaTime);
        if (!part.IsPlaying()) return;
        // IsOriginOrTargetMove comes first because it also lays out the path and the points anew,
        // which must happen even when another of these conditions holds.
        if (part.IsOriginOrTargetMove() || part.IsFadingIn() || viewChanged || turbulenceIsDue)
            part.UpdateSegmentData();
        if (turbulenceIsDue) part.UpdateSegmentPositions(true); // shows in the edges at their next refresh
        part.RenderSegmentData();
    });
}
