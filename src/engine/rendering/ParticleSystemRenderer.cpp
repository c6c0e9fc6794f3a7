/*
 * Stores how particles would be drawn and manages the list of meshes for them. setMesh and
 * SetMeshes replace the whole list, and mesh() reads its first entry. The bits for the stream
 * groups aren't among the stored fields.
 */
#include "engine/rendering/ParticleSystemRenderer.h"

#include "util/math/Stored.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo ParticleSystemRenderer::Type{
    describe<ParticleSystemRenderer, Renderer>("OmbraEngine.ParticleSystemRenderer")};

std::span<const Field> ParticleSystemRenderer::fields() {
    static constexpr Field all[]{
        stored<&ParticleSystemRenderer::meshes>("meshes"),
        stored<&ParticleSystemRenderer::activeVertexStreams>("activeVertexStreams"),
        stored<&ParticleSystemRenderer::renderMode>("renderMode"),
        stored<&ParticleSystemRenderer::lengthScale>("lengthScale"),
        stored<&ParticleSystemRenderer::velocityScale>("velocityScale"),
        stored<&ParticleSystemRenderer::cameraVelocityScale>("cameraVelocityScale"),
        stored<&ParticleSystemRenderer::normalDirection>("normalDirection"),
        stored<&ParticleSystemRenderer::alignment>("alignment"),
        stored<&ParticleSystemRenderer::pivot>("pivot"),
        stored<&ParticleSystemRenderer::sortMode>("sortMode"),
        stored<&ParticleSystemRenderer::sortingFudge>("sortingFudge"),
        stored<&ParticleSystemRenderer::minParticleSize>("minParticleSize"),
        stored<&ParticleSystemRenderer::maxParticleSize>("maxParticleSize"),
        stored<&ParticleSystemRenderer::trailMaterial>("trailMaterial"),
        stored<&ParticleSystemRenderer::maskInteraction>("maskInteraction"),
    };
    return all;
}

Mesh* ParticleSystemRenderer::mesh() const {
    // SetMeshes doesn't look at the entries, so the first can be null in a list that isn't empty.
    return meshes.empty() || !meshes.front() ? nullptr : meshes.front().get();
}

void ParticleSystemRenderer::setMesh(Mesh* mesh) {
    // Null gives an empty list rather than a list with a null in it, so meshCount() is then 0.
    meshes = std::vector<Ref<Mesh>>(isNull(mesh) ? 0 : 1, mesh);
}

void ParticleSystemRenderer::SetMeshes(std::vector<Ref<Mesh>> list, int count) {
    // std::ssize is signed, so the comparison holds for any int. With three meshes, a count of 2
    // keeps the first two, while 4 throws and leaves the old list in place.
    if (count < 0 || count > std::ssize(list))
        throw ArgumentOutOfRangeException("size", fmt::format("{} is not from 0 to {}", count, list.size()));
    // The list came by value, so shortening it doesn't touch the caller's. The cast can't wrap, as
    // negative counts are refused above.
    list.resize(static_cast<std::size_t>(count));
    meshes = std::move(list);
}

void ParticleSystemRenderer::letGo() {
    // The base has references of its own to drop, and this override would otherwise keep it from
    // running.
    Renderer::letGo();
    meshes.clear();
    trailMaterial = nullptr;
}

} // namespace OmbraEngine
