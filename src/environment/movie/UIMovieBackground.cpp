/*
 * Builds a quad that covers a camera's view, and builds it again when that view changes.
 * GenerateScreenMesh does the work: the setters call it at once, Start if nothing is built yet,
 * and Update when the camera is gone or its aspect or field of view differs from m_built. The
 * movie's material must be set before the first build.
 */
#include "environment/movie/UIMovieBackground.h"

#include "engine/SceneNode.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "environment/movie/MovieTexture.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo UIMovieBackground::Type{describe<UIMovieBackground, ScriptBehaviour>("UIMovieBackground")};

std::span<const Field> UIMovieBackground::fields() {
    static constexpr Field all[]{
        stored<&UIMovieBackground::dist2Cam>("dist2Cam"),
        stored<&UIMovieBackground::aspect>("aspect"),
        stored<&UIMovieBackground::m_cam>("m_cam"),
    };
    return all;
}

void UIMovieBackground::setCam(Camera* camera) {
    m_cam = camera;
    GenerateScreenMesh();
}

void UIMovieBackground::setDist2Came(float distance) {
    dist2Cam = distance;
    GenerateScreenMesh();
}

void UIMovieBackground::setAspect(float widthByHeight) {
    aspect = widthByHeight;
    GenerateScreenMesh();
}

void UIMovieBackground::Start() {
    if (!m_built.inited) GenerateScreenMesh();
}

void UIMovieBackground::Update() {
    const bool fits = m_cam && approximately(m_cam->aspectRatio(), m_built.camAspect) &&
                      approximately(m_cam->fieldOfView, m_built.camFieldOfView);
    // Without any camera there is no view to fit, so nothing is tried until one appears.
    if (!fits && (m_cam || Camera::main())) GenerateScreenMesh();
}

void UIMovieBackground::GenerateScreenMesh() {
    const MovieTexture* movie = sceneNode()->GetComponent<MovieTexture>();
    if (!movie || !movie->movieMaterial()) return Destroy(sceneNode());
    const Ref<Mesh> mesh = sceneNode()->getOrAddComponent<MeshFilter>()->mesh();
    sceneNode()->getOrAddComponent<MeshRenderer>()->setSharedMaterial(movie->movieMaterial());

    if (!m_cam) m_cam = Camera::main();
    if (!m_cam) return;
    // With the near plane at 0.3, the default distance of 0.3 is not beyond it and becomes 0.8,
    // which is kept for later builds.
    if (!(dist2Cam > m_cam->nearClipPlane)) dist2Cam = m_cam->nearClipPlane + 0.5f;
    m_built = Built{m_cam->aspectRatio(), m_cam->fieldOfView, true};

    constexpr float overlap = 1.01f; // so that no seam shows at the edges
    const float viewHalfHeight = std::tan(toRadians(m_built.camFieldOfView / 2)) * dist2Cam;
    const float share = m_built.camAspect / aspect;
    // The larger of share and its inverse is at least 1, so the quad does not fall short of the
    // view. A camera of 2.4 and a movie of 1.6 give 1.5: the width fits, as 1.5 * 1.6 = 2.4, and
    // the height is cut off.
    const float halfHeight =
        viewHalfHeight * (approximately(m_built.camAspect, aspect) ? 1 : std::max(share, 1 / share));

    Transform& eye = *m_cam->transform();
    const Vector3 centre = eye.position() + eye.forward() * dist2Cam;
    const Vector3 up = eye.up() * (halfHeight * overlap),
                  right = eye.right() * (halfHeight * aspect * overlap);
    std::vector<Vector3> corners{centre + up - right, centre + up + right, centre - up + right,
                                 centre - up - right};
    // In the camera's own space the corners stay right once the node sits at the camera's origin,
    // as set below.
    for (Vector3& corner : corners) corner = eye.InverseTransformPoint(corner);
    mesh->Clear();
    mesh->setVertices(std::move(corners));
    // In the order of the corners, clockwise from the top left.
    mesh->uv = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    mesh->setTriangles({0, 1, 2, 0, 2, 3});

    transform()->setParent(&eye);
    transform()->setLocalPosition({});
    transform()->setLocalRotation(Quaternion::identity());
}
