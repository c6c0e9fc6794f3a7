/*
 * Registers the projector's type and lists its lens settings, ignored layers and material as
 * stored fields. Nothing is computed from them here.
 */
#include "engine/rendering/Projector.h"

#include "util/math/Stored.h"

namespace OmbraEngine {

constinit TypeInfo Projector::Type{describe<Projector, Behaviour>("OmbraEngine.Projector")};

std::span<const Field> Projector::fields() {
    static constexpr Field all[]{
        stored<&Projector::nearClipPlane>("nearClipPlane"),
        stored<&Projector::farClipPlane>("farClipPlane"),
        stored<&Projector::fieldOfView>("fieldOfView"),
        stored<&Projector::aspectRatio>("aspectRatio"),
        stored<&Projector::orthographic>("orthographic"),
        stored<&Projector::orthographicSize>("orthographicSize"),
        stored<&Projector::ignoredLayers>("ignoredLayers"),
        stored<&Projector::material>("material"),
    };
    return all;
}

// The material is the one reference to an asset that this class declares; its other fields are
// plain values and need no release.
void Projector::letGo() { material = nullptr; }

} // namespace OmbraEngine
