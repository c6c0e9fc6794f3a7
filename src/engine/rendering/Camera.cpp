#include "engine/rendering/Camera.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "util/math/Stored.h"

namespace OmbraEngine {

namespace {

struct EnabledCameras : std::vector<Camera*> {};

} // namespace

constinit TypeInfo Camera::Type{describe<Camera, Behaviour>("OmbraEngine.Camera")};

std::span<const Field> Camera::fields() {
    static constexpr Field all[]{
        stored<&Camera::fieldOfView>("fieldOfView"),
        stored<&Camera::nearClipPlane>("nearClipPlane"),
        stored<&Camera::farClipPlane>("farClipPlane"),
        stored<&Camera::orthographic>("orthographic"),
        stored<&Camera::orthographicSize>("orthographicSize"),
        stored<&Camera::targetTexture>("targetTexture"),
        stored<&Camera::viewportRect>("viewportRect"),
        stored<&Camera::depth>("depth"),
        stored<&Camera::cullingMask>("cullingMask"),
        stored<&Camera::eventMask>("eventMask"),
        stored<&Camera::clearFlags>("clearFlags"),
        stored<&Camera::backgroundColor>("backgroundColor"),
    };
    return all;
}

Camera* Camera::main() {
    for (Camera* camera : enginePart<EnabledCameras>())
        if (camera->sceneNode()->CompareTag("MainCamera")) return camera;
    return nullptr;
}

std::vector<Camera*> Camera::allCameras() { return enginePart<EnabledCameras>(); }
int Camera::allCameraCount() { return static_cast<int>(enginePart<EnabledCameras>().size()); }

void Camera::OnEnable() { enginePart<EnabledCameras>().push_back(this); }
void Camera::OnDisable() { std::erase(enginePart<EnabledCameras>(), this); }

} // namespace OmbraEngine
