/*
 * Bends a mesh by its bones on the processor. BakeMesh takes a matrix for each bone from posesOf,
 * lets mix blend up to four of them for each vertex, and writes the outcome into the caller's
 * mesh. Blend shape weights are kept apart and have no part in it. The bounds come from the box
 * that was set, or else from the shared mesh, so moving a bone doesn't change them.
 */
#include "engine/rendering/SkinnedMeshRenderer.h"

#include "util/math/Stored.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo SkinnedMeshRenderer::Type{
    describe<SkinnedMeshRenderer, Renderer>("OmbraEngine.SkinnedMeshRenderer")};

std::span<const Field> SkinnedMeshRenderer::fields() {
    static constexpr Field all[]{
        stored<&SkinnedMeshRenderer::sharedMesh>("sharedMesh"),
        stored<&SkinnedMeshRenderer::bones>("bones"),
        stored<&SkinnedMeshRenderer::m_localBounds>("localBounds"),
        stored<&SkinnedMeshRenderer::quality>("quality"),
        stored<&SkinnedMeshRenderer::updateWhenOffscreen>("updateWhenOffscreen"),
    };
    return all;
}

namespace {

// For each bone, from the mesh's space to the renderer's; none where the bone is missing.
using Poses = std::vector<std::optional<Matrix4x4>>;

// Needs a shared mesh, which BakeMesh checks first.
Poses posesOf(const SkinnedMeshRenderer& renderer) {
    const std::vector<Matrix4x4>& bindposes = renderer.sharedMesh->bindposes;
    const Matrix4x4 toLocal = renderer.worldToLocalMatrix();
    // A bone needs a bind pose too: 5 bones and 3 bind poses give 3 poses, and mix passes over
    // higher indices.
    Poses poses(std::min(renderer.bones.size(), bindposes.size()));
    for (std::size_t i = 0; i < poses.size(); ++i) {
        if (!renderer.bones[i]) continue;
        // Read from the right: the bind pose takes a point of the mesh into the bone's space, the
        // bone takes it into the world, and toLocal into the renderer's space.
        const Matrix4x4 pose = toLocal * renderer.bones[i]->localToWorldMatrix() * bindposes[i];
        // The point (1, 1, 1) adds up each of the upper three rows, so a NaN or an infinity
        // anywhere in them shows in the result. Such a bone counts as missing.
        if (isFinite(pose.MultiplyPoint3x4(Vector3::one()))) poses[i] = pose;
    }
    return poses;
}

// The bones that count share the whole weight between them.
Matrix4x4 mix(const Poses& poses, const BoneWeight& of, SkinQuality quality) {
    const std::pair<std::size_t, float> all[]{{of.boneIndex0, of.weight0},
                                              {of.boneIndex1, of.weight1},
                                              {of.boneIndex2, of.weight2},
                                              {of.boneIndex3, of.weight3}};
    // Automatic takes four, as FourBones does. With fewer, the first entries are taken as they
    // stand, not the heaviest.
    const std::size_t count = quality == SkinQuality::OneBone ? 1 : quality == SkinQuality::TwoBones ? 2 : 4;
    // Stays the identity if no bone counts, which leaves the vertex in its place.
    Matrix4x4 mixed = Matrix4x4::identity();
    float total = 0;
    for (const auto& [bone, weight] : std::span(all, count)) {
        if (bone >= poses.size() || !poses[bone] || !std::isfinite(weight) || weight <= 0) continue;
        total += weight;
        // A running average, which needs no second pass to divide by the total. Weights 0.6 and
        // 0.2 give shares 1 and 0.25: the first bone replaces the identity wholly and then keeps
        // 0.75, which is 0.6 of 0.8.
        const float share = weight / total;
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 4; ++column)
                mixed(row, column) = std::lerp(mixed(row, column), (*poses[bone])(row, column), share);
    }
    return mixed;
}

void checkBlendShape(int index) {
    if (index < 0)
        throw ArgumentOutOfRangeException("index", fmt::format("there is no blend shape {}", index));
}

} // namespace

Bounds SkinnedMeshRenderer::localBounds() const {
    if (m_localBounds) return *m_localBounds;
    return sharedMesh ? sharedMesh->bounds() : Bounds();
}

void SkinnedMeshRenderer::BakeMesh(Mesh& target) const {
    if (target.destroyed()) throw ArgumentNullException("mesh");
    if (!sharedMesh) return target.Clear();

    // All work is done on a copy and the target is written last, so the target may be the shared
    // mesh itself.
    Mesh baked = *sharedMesh;
    const Poses poses = posesOf(*this);
    std::vector<Vector3> vertices = baked.vertices();
    // Vertices beyond the end of the weights keep their places, normals and tangents.
    for (std::size_t i = 0; i < std::min(vertices.size(), baked.boneWeights.size()); ++i) {
        const Matrix4x4 pose = mix(poses, baked.boneWeights[i], quality);
        vertices[i] = pose.MultiplyPoint3x4(vertices[i]);
        // MultiplyVector leaves out the bone's translation, and normalizing takes out its scale.
        if (i < baked.normals.size()) baked.normals[i] = pose.MultiplyVector(baked.normals[i]).normalized();
        if (i < baked.tangents.size()) {
            Vector4& tangent = baked.tangents[i];
            const Vector3 turned = pose.MultiplyVector({tangent.x, tangent.y, tangent.z}).normalized();
            // w is no part of the direction and goes through unchanged.
            tangent = {turned.x, turned.y, turned.z, tangent.w};
        }
    }
    baked.setVertices(std::move(vertices));
    baked.RecalculateBounds();
    // The pose is now in the vertices. With weights and bind poses left, the bones could be
    // applied to them a second time.
    baked.boneWeights.clear();
    baked.bindposes.clear();
    baked.blendShapeCount = 0;
    baked.isReadable = true;
    // The assignment below copies the base part as well, so the copy must take on the target's
    // first.
    static_cast<EngineObject&>(baked) = target; // its name and its flags stay
    target = baked;
}

float SkinnedMeshRenderer::GetBlendShapeWeight(int index) const {
    checkBlendShape(index);
    // Looks without inserting; a weight that was never set is 0. The mesh's own count of shapes
    // isn't consulted.
    const auto found = m_blendShapeWeights.find(index);
    return found == m_blendShapeWeights.end() ? 0 : found->second;
}

void SkinnedMeshRenderer::SetBlendShapeWeight(int index, float weight) {
    checkBlendShape(index);
    m_blendShapeWeights[index] = weight;
}

void SkinnedMeshRenderer::letGo() {
    Renderer::letGo();
    sharedMesh = nullptr;
}

} // namespace OmbraEngine
