/*
 * Describes the camera to scripts in one large table, built up in groups by functions that each
 * add their rows to the same object. Small adapters come first, for calls whose arguments the
 * engine doesn't take in that form. The Stereo template then serves three sets of matrices per eye
 * with the same code, falling back on the camera's own matrix. At the end, camera() runs the
 * groups in order, with the command buffer rows among them, and returns the table.
 */
#include "engine/rendering/Camera.h"

#include "bindings/engine/rendering/CommandBufferRows.h"
#include "engine/graphics/Cubemap.h"

#include <fmt/format.h>

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// The depth buffer is accepted so that the script's call fits, but only the colour buffer reaches
// the camera.
void setTargetBuffers(Camera& camera, RenderBuffer color, RenderBuffer /*depth*/) {
    camera.SetTargetBuffers(color);
}

void setFirstTargetBuffer(Camera& camera, std::vector<RenderBuffer> colors, RenderBuffer /*depth*/) {
    // This has to come before front(), which is undefined for an empty vector.
    if (colors.empty()) throw ArgumentException("a camera needs a colour buffer, and got 0");
    // Only the first colour buffer is used: a list of three has the same effect as a list with
    // just its first entry.
    camera.SetTargetBuffers(colors.front());
}

// A pointer to a member function carries no default arguments. This wrapper and the next leave the
// rest to the camera's defaults, while the members themselves are bound under other names for
// scripts that pass everything.
bool renderToCubemap(Camera& camera, Cubemap* cubemap) { return camera.RenderToCubemap(cubemap); }
bool renderToCubeTexture(Camera& camera, RenderTexture* texture) {
    return camera.RenderToCubeTexture(texture);
}

// These two would fill an array, but theirs is a copy of the script's table: only the room counts.
void checkRoom(std::size_t room, int needed) {
    // The sizes differ in signedness, and cmp_less compares their true values; a plain < would
    // turn a negative count into a huge one. Room for 3 with 4 needed throws, and room for exactly
    // 4 passes.
    if (std::cmp_less(room, needed))
        throw ArgumentException(fmt::format("an array of {} is too short for {} results", room, needed));
}
void getFrustumCorners(Camera&, Rect /*viewport*/, float /*z*/, int /*eye*/, std::vector<Vector3> corners) {
    checkRoom(corners.size(), 4);
}
// The script gets the number of cameras, not the cameras. With two cameras, a table of one entry
// throws and a table of five returns 2. The cameras themselves come from the allCameras property.
int getAllCameras(std::vector<Camera*> cameras) {
    checkRoom(cameras.size(), Camera::allCameraCount());
    return Camera::allCameraCount();
}

// There is no stereo device: an eye has the camera's own matrix, unless it was given one.
template <auto Eyes, auto Own> struct Stereo {
    // The camera's own matrix is worked out anew for each call and passed as the fallback, so an
    // eye without a matrix follows the camera as it changes.
    static Matrix4x4 get(Camera& camera, int eye) { return (camera.*Eyes).get(eye, (camera.*Own)()); }
    static void set(Camera& camera, int eye, Matrix4x4 matrix) { (camera.*Eyes).set(eye, matrix); }
    // The eyes are numbered 0 and 1 here and in setBoth, and scripts use the same numbers with get
    // and set.
    static std::vector<Matrix4x4> getBoth(Camera& camera) { return {get(camera, 0), get(camera, 1)}; }
    static void setBoth(Camera& camera, Matrix4x4 left, Matrix4x4 right) {
        set(camera, 0, left);
        set(camera, 1, right);
    }
    // Acts on the whole store; there is no reset for a single eye.
    static void reset(Camera& camera) { (camera.*Eyes).reset(); }
};
using Views = Stereo<&Camera::stereoViews, &Camera::worldToCameraMatrix>;
using Projections = Stereo<&Camera::stereoProjections, &Camera::projectionMatrix>;
using NonJittered = Stereo<&Camera::stereoNonJitteredProjections, &Camera::nonJitteredProjectionMatrix>;

bool stereoEnabled(Camera&) { return false; }
int stereoActiveEye(Camera&) { return 2; } // neither of the two
// With no view matrix set for either eye, both sides are worldToCameraMatrix and count as alike.
// Giving one eye a clearly different matrix makes this false.
bool eyesSeeAlike(Camera& camera) { return approximately(Views::get(camera, 0), Views::get(camera, 1)); }
// What is stored is the projection as it stands now, even if it came from the fallback. A later
// change of the camera's projectionMatrix doesn't alter the copy, and the eye no longer follows
// nonJitteredProjectionMatrix.
void copyToNonJittered(Camera& camera, int eye) {
    NonJittered::set(camera, eye, Projections::get(camera, eye));
}

using Table = EngineClass<Camera>;

// The result of the chain is dropped in this and the following functions, so the rows count only
// because they are added to the table passed by reference.
void addProjection(Table& table) {
    table.field<&Camera::fieldOfView>("fieldOfView")
        .method<&Camera::ResetFieldOfView>("ResetFieldOfView")
        .field<&Camera::nearClipPlane>("nearClipPlane")
        .field<&Camera::farClipPlane>("farClipPlane")
        .field<&Camera::orthographic>("orthographic")
        .field<&Camera::orthographicSize>("orthographicSize")
        .property<&Camera::aspectRatio, &Camera::setAspectRatio>("aspectRatio")
        .method<&Camera::ResetAspectRatio>("ResetAspectRatio")
        .property<&Camera::projectionMatrix, &Camera::setProjectionMatrix>("projectionMatrix")
        .property<&Camera::nonJitteredProjectionMatrix, &Camera::setNonJitteredProjectionMatrix>(
            "nonJitteredProjectionMatrix")
        .method<&Camera::ResetProjectionMatrix>("ResetProjectionMatrix")
        .field<&Camera::transparentRenderingUsesJitteredProjectionMatrix>(
            "transparentRenderingUsesJitteredProjectionMatrix")
        .property<&Camera::cameraToWorldMatrix>("cameraToWorldMatrix")
        .property<&Camera::worldToCameraMatrix, &Camera::setWorldToCameraMatrix>("worldToCameraMatrix")
        .method<&Camera::ResetWorldToCameraMatrix>("ResetWorldToCameraMatrix")
        .property<&Camera::previousViewProjectionMatrix>("previousViewProjectionMatrix")
        .property<&Camera::cullingMatrix, &Camera::setCullingMatrix>("cullingMatrix")
        .method<&Camera::ResetCullingMatrix>("ResetCullingMatrix")
        .method<&Camera::GetObliqueProjectionMatrix>("GetObliqueProjectionMatrix");
}

// Some names share a source: the scaled pixel sizes are the plain ones, and activeTexture reads
// targetTexture but can't be assigned. SetTargetBuffers takes one colour buffer,
// SetTargetBuffers_2 a list.
void addTarget(Table& table) {
    table.field<&Camera::viewportRect>("viewportRect")
        .property<&Camera::pixelRect, &Camera::setPixelRect>("pixelRect")
        .property<&Camera::pixelWidth>("pixelWidth")
        .property<&Camera::pixelHeight>("pixelHeight")
        .property<&Camera::pixelWidth>("scaledPixelWidth")
        .property<&Camera::pixelHeight>("scaledPixelHeight")
        .field<&Camera::targetTexture>("targetTexture")
        .readOnlyField<&Camera::targetTexture>("activeTexture")
        .field<&Camera::targetDisplay>("targetDisplay")
        .method<&setTargetBuffers>("SetTargetBuffers")
        .method<&setFirstTargetBuffer>("SetTargetBuffers_2");
}

void addSettings(Table& table) {
    table.field<&Camera::clearFlags>("clearFlags")
        .field<&Camera::backgroundColor>("backgroundColor")
        .field<&Camera::depth>("depth")
        .field<&Camera::opaqueSortMode>("opaqueSortMode")
        .field<&Camera::transparencySortMode>("transparencySortMode")
        .field<&Camera::transparencySortAxis>("transparencySortAxis")
        .method<&Camera::ResetTransparencySortSettings>("ResetTransparencySortSettings")
        .field<&Camera::cullingMask>("cullingMask")
        .field<&Camera::eventMask>("eventMask")
        .field<&Camera::layerCullDistances>("layerCullDistances")
        .field<&Camera::sphericalLayerCulling>("sphericalLayerCulling")
        .field<&Camera::occlusionCulling>("occlusionCulling")
        .field<&Camera::scene>("scene")
        .field<&Camera::renderingPath>("renderingPath")
        .property<&Camera::renderingPathInEffect>("renderingPathInEffect")
        .field<&Camera::allowHighDynamicRange>("allowHighDynamicRange")
        .field<&Camera::forceRenderingIntoTexture>("forceRenderingIntoTexture")
        .field<&Camera::allowMultiSampleAntiAliasing>("allowMultiSampleAntiAliasing")
        .field<&Camera::allowDynamicResolution>("allowDynamicResolution")
        .field<&Camera::depthTextureMode>("depthTextureMode")
        .field<&Camera::clearStencilAfterLightingPass>("clearStencilAfterLightingPass")
        .field<&Camera::cameraType>("cameraType")
        .property<&Camera::velocity>("velocity");
}

// The free functions take a Camera& they may not use, because a property getter is called with the
// object. NonJittered has fewer rows than the other two: scripts can read an eye's matrix and copy
// one in, but not set it directly.
void addStereo(Table& table) {
    table.property<&stereoEnabled>("stereoEnabled")
        .field<&Camera::stereoSeparation>("stereoSeparation")
        .field<&Camera::stereoConvergence>("stereoConvergence")
        .field<&Camera::stereoTargetEye>("stereoTargetEye")
        .property<&stereoActiveEye>("stereoActiveEye")
        .property<&eyesSeeAlike>("stereoViewMatricesWithinSingleCullTolerance")
        .method<&Views::getBoth>("GetStereoViewMatrices")
        .method<&Views::get>("GetStereoViewMatrix")
        .method<&Views::setBoth>("SetStereoViewMatrices")
        .method<&Views::set>("SetStereoViewMatrix")
        .method<&Views::reset>("ResetStereoViewMatrices")
        .method<&Projections::getBoth>("GetStereoProjectionMatrices")
        .method<&Projections::get>("GetStereoProjectionMatrix")
        .method<&Projections::setBoth>("SetStereoProjectionMatrices")
        .method<&Projections::set>("SetStereoProjectionMatrix")
        .method<&Projections::reset>("ResetStereoProjectionMatrices")
        .method<&NonJittered::get>("GetStereoNonJitteredProjectionMatrix")
        .method<&copyToNonJittered>("CopyStereoDeviceProjectionMatrixToNonJittered");
}

void addConversions(Table& table) {
    table.method<&Camera::WorldToScreenPoint>("WorldToScreenPoint")
        .method<&Camera::WorldToViewportPoint>("WorldToViewportPoint")
        .method<&Camera::ViewportToWorldPoint>("ViewportToWorldPoint")
        .method<&Camera::ScreenToWorldPoint>("ScreenToWorldPoint")
        .method<&Camera::ScreenToViewportPoint>("ScreenToViewportPoint")
        .method<&Camera::ViewportToScreenPoint>("ViewportToScreenPoint")
        .method<&Camera::ViewportPointToRay>("ViewportPointToRay")
        .method<&Camera::ScreenPointToRay>("ScreenPointToRay")
        .method<&getFrustumCorners>("GetFrustumCorners");
}

// The four cubemap calls differ by target and arguments: the plain name and _2 take a Cubemap, _3
// and _4 a RenderTexture. In each pair the first leaves the remaining arguments at their defaults.
void addRendering(Table& table) {
    table.method<&Camera::Render>("Render")
        .method<&Camera::RenderWithoutRestoring>("RenderWithoutRestoring")
        .method<&Camera::RenderWithShader>("RenderWithShader")
        .method<&Camera::SetReplacementShader>("SetReplacementShader")
        .method<&Camera::ResetReplacementShader>("ResetReplacementShader")
        .method<&renderToCubemap>("RenderToCubemap")
        .method<&Camera::RenderToCubemap>("RenderToCubemap_2")
        .method<&renderToCubeTexture>("RenderToCubemap_3")
        .method<&Camera::RenderToCubeTexture>("RenderToCubemap_4")
        .method<&Camera::CopyFrom>("CopyFrom")
        .staticProperty<&Camera::main>("main")
        .staticProperty<&Camera::current>("current")
        .staticProperty<&Camera::allCameras>("allCameras")
        .staticProperty<&Camera::allCameraCount>("allCameraCount")
        .function<&getAllCameras>("GetAllCameras")
        .function<&Camera::SetUpCurrent>("SetUpCurrent");
}

} // namespace

ClassTable camera() {
    Table table;
    // The braces form one list of function pointers, so each entry must have the same type,
    // void(Table&), including the instance of addCommandBuffers. A new group takes effect only
    // once it is named here.
    for (auto add : {addProjection, addTarget, addSettings, addCommandBuffers<Camera>, addStereo,
                     addConversions, addRendering})
        add(table);
    // The local is an EngineClass<Camera>, which is converted to the ClassTable that the caller
    // expects.
    return table;
}

} // namespace Bindings
