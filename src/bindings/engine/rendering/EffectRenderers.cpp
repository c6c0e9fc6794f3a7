/*
 * Builds the class tables that let Lua scripts use particle system, sprite and line renderers.
 * Rows bind a field or a member function of the engine class directly, except where a call would
 * fill a list: there a small function takes the list by value and reports at most a count. The
 * tables are returned by value and share no state.
 */
#include "engine/rendering/LineRenderer.h"
#include "engine/rendering/ParticleSystemRenderer.h"
#include "engine/rendering/SpriteRenderer.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// What the engine writes into a list doesn't reach the scripts: they only learn how much would fit.
int GetMeshes(const ParticleSystemRenderer& renderer, std::vector<Ref<Mesh>> room) {
    // The smaller number wins: 3 meshes and a list of 2 give 2, and an empty list gives 0. The
    // cast is needed because std::min wants two arguments of one type and size() is unsigned.
    return std::min(renderer.meshCount(), static_cast<int>(room.size()));
}
// Accepts the list and leaves it as it is; scripts read the number of streams from
// activeVertexStreamsCount instead.
void GetActiveVertexStreams(const ParticleSystemRenderer&, std::vector<int>) {}
int GetPositions(const LineRenderer& line, std::vector<Vector3> room) {
    // A line of 5 positions and a list of 8 give 5. A script has to size its list first, because a
    // shorter one lowers the result.
    return std::min(line.positionCount(), static_cast<int>(room.size()));
}

// Turns a field into a function pointer, so that it can be registered with method() and set by a
// call, as SetMeshes and SetActiveVertexStreams are.
template <auto Field> constexpr auto setter = &Wrapping::FieldOf<Field>::set;

} // namespace

ClassTable particleSystemRenderer() {
    // SetMeshes writes the meshes field, but SetMeshes_2 calls the member function of the engine,
    // so a change to one path doesn't alter the other. The two counts have a getter alone.
    return EngineClass<ParticleSystemRenderer>()
        .field<&ParticleSystemRenderer::renderMode>("renderMode")
        .field<&ParticleSystemRenderer::lengthScale>("lengthScale")
        .field<&ParticleSystemRenderer::velocityScale>("velocityScale")
        .field<&ParticleSystemRenderer::cameraVelocityScale>("cameraVelocityScale")
        .field<&ParticleSystemRenderer::normalDirection>("normalDirection")
        .field<&ParticleSystemRenderer::alignment>("alignment")
        .field<&ParticleSystemRenderer::pivot>("pivot")
        .field<&ParticleSystemRenderer::sortMode>("sortMode")
        .field<&ParticleSystemRenderer::sortingFudge>("sortingFudge")
        .field<&ParticleSystemRenderer::minParticleSize>("minParticleSize")
        .field<&ParticleSystemRenderer::maxParticleSize>("maxParticleSize")
        .field<&ParticleSystemRenderer::trailMaterial>("trailMaterial")
        .field<&ParticleSystemRenderer::maskInteraction>("maskInteraction")
        .property<&ParticleSystemRenderer::mesh, &ParticleSystemRenderer::setMesh>("mesh")
        .property<&ParticleSystemRenderer::meshCount>("meshCount")
        .method<&GetMeshes>("GetMeshes")
        .method<setter<&ParticleSystemRenderer::meshes>>("SetMeshes")
        .method<&ParticleSystemRenderer::SetMeshes>("SetMeshes_2")
        .property<&ParticleSystemRenderer::activeVertexStreamsCount>("activeVertexStreamsCount")
        .method<setter<&ParticleSystemRenderer::activeVertexStreams>>("SetActiveVertexStreams")
        .method<&GetActiveVertexStreams>("GetActiveVertexStreams")
        .method<&ParticleSystemRenderer::EnableVertexStreams>("EnableVertexStreams")
        .method<&ParticleSystemRenderer::DisableVertexStreams>("DisableVertexStreams")
        .method<&ParticleSystemRenderer::AreVertexStreamsEnabled>("AreVertexStreamsEnabled")
        .method<&ParticleSystemRenderer::GetEnabledVertexStreams>("GetEnabledVertexStreams");
}

ClassTable spriteRenderer() {
    // The script name is a string apart from the member pointer: renaming a C++ field breaks the
    // build here but leaves the name that scripts use as it was.
    return EngineClass<SpriteRenderer>()
        .field<&SpriteRenderer::sprite>("sprite")
        .field<&SpriteRenderer::drawMode>("drawMode")
        .field<&SpriteRenderer::size>("size")
        .field<&SpriteRenderer::adaptiveModeThreshold>("adaptiveModeThreshold")
        .field<&SpriteRenderer::tileMode>("tileMode")
        .field<&SpriteRenderer::color>("color")
        .field<&SpriteRenderer::flipX>("flipX")
        .field<&SpriteRenderer::flipY>("flipY")
        .field<&SpriteRenderer::maskInteraction>("maskInteraction");
}

ClassTable lineRenderer() {
    // positionCount and numPositions are two names for one getter and setter pair, and
    // SetVertexCount calls that same setter, so a change in setPositionCount shows in three rows.
    return EngineClass<LineRenderer>()
        .field<&LineRenderer::widthCurve>("widthCurve")
        .field<&LineRenderer::colorGradient>("colorGradient")
        .field<&LineRenderer::startWidth>("startWidth")
        .field<&LineRenderer::endWidth>("endWidth")
        .field<&LineRenderer::widthMultiplier>("widthMultiplier")
        .field<&LineRenderer::startColor>("startColor")
        .field<&LineRenderer::endColor>("endColor")
        .field<&LineRenderer::numCornerVertices>("numCornerVertices")
        .field<&LineRenderer::numCapVertices>("numCapVertices")
        .field<&LineRenderer::useWorldSpace>("useWorldSpace")
        .field<&LineRenderer::loop>("loop")
        .field<&LineRenderer::generateLightingData>("generateLightingData")
        .field<&LineRenderer::textureMode>("textureMode")
        .field<&LineRenderer::alignment>("alignment")
        .property<&LineRenderer::positionCount, &LineRenderer::setPositionCount>("positionCount")
        .property<&LineRenderer::positionCount, &LineRenderer::setPositionCount>("numPositions")
        .method<&LineRenderer::setPositionCount>("SetVertexCount")
        .method<&GetPositions>("GetPositions")
        .method<&LineRenderer::SetPositions>("SetPositions")
        .method<&LineRenderer::GetPosition>("GetPosition")
        .method<&LineRenderer::SetPosition>("SetPosition")
        .method<&LineRenderer::SetWidth>("SetWidth")
        .method<&LineRenderer::SetColors>("SetColors")
        .method<&LineRenderer::Simplify>("Simplify");
}

} // namespace Bindings
