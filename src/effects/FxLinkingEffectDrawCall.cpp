/*
 * Joins beams that share a material name into one mesh, so that one renderer draws them together.
 * RegisterDrawCall finds or makes the draw call, AddLinkingEffectToDrawCall appends a range for a
 * beam, and UpdateDrawCallMesh fills that range from the beam's points. LateUpdate then ends
 * finished fade-outs and uploads the shared arrays. Ranges lie back to back and in the same order
 * in the vertex and index arrays, so removing one moves those behind it down.
 */
#include "effects/FxLinkingEffectDrawCall.h"

#include "effects/FxOne.h"
#include "effects/MeshRefill.h"
#include "engine/Engine.h"
#include "engine/rendering/MeshFilter.h"
#include "host/StopGameCleaner.h"

using namespace OmbraEngine;

constinit TypeInfo FxLinkingEffectDrawCall::Type{
    describe<FxLinkingEffectDrawCall, ScriptBehaviour>("FxLinkingEffectDrawCall")};

namespace {

std::map<std::string, Weak<FxLinkingEffectDrawCall>> drawCalls; // by the names of their materials
Weak<SceneNode> drawCallRoot;
const bool drawCallsAreRegistered = StopGameCleaner::Register(FxLinkingEffectDrawCall::ClearStaticState);

template <class T> void eraseRange(std::vector<T>& list, std::size_t offset, std::size_t length) {
    const auto begin = list.begin() + static_cast<std::ptrdiff_t>(offset);
    list.erase(begin, begin + static_cast<std::ptrdiff_t>(length));
}

} // namespace

FxLinkingEffectDrawCall& FxLinkingEffectDrawCall::RegisterDrawCall(FxLinkingEffect& effect) {
    const std::string name = effect.material->name().value_or("");
    // A missing name gets an empty entry here. The references are weak, so an entry whose draw
    // call has destroyed itself tests false too, and is filled again.
    Weak<FxLinkingEffectDrawCall>& drawCall = drawCalls[name];
    if (!drawCall) {
        if (!drawCallRoot) {
            drawCallRoot = SceneNode::Create("FxLinkingEffectDrawCallRoot");
            DontDestroyOnLoad(drawCallRoot.get()); // beams of any scene are drawn here
        }
        drawCall =
            SceneNode::Create(name, drawCallRoot->transform())->AddComponent<FxLinkingEffectDrawCall>();
        drawCall->setUp();
    }
    // True for a new draw call, and also when the material of an older one is gone; the beam now
    // registering then supplies its own.
    if (drawCall->m_batch.renderer && !drawCall->m_batch.renderer->sharedMaterial())
        drawCall->takeMaterial(effect);
    return *drawCall;
}

void FxLinkingEffectDrawCall::ClearStaticState() {
    for (const auto& [name, drawCall] : std::exchange(drawCalls, {}))
        if (drawCall) DestroyImmediate(drawCall->sceneNode());
    DestroyImmediate(drawCallRoot.get());
}

void FxLinkingEffectDrawCall::setUp() {
    SceneNode& node = *sceneNode();
    node.setLayer(layer);
    SetCapacity(100);

    MeshRenderer& renderer = *node.AddComponent<MeshRenderer>();
    renderer.shadowCastingMode = 0;
    renderer.receiveShadows = false;
    m_batch.renderer = &renderer;

    m_batch.mesh = make<Mesh>();
    m_batch.mesh->MarkDynamic();
    m_batch.mesh->setBounds(Bounds::fromSize({}, Vector3::one() * 1e8f)); // the beams cull themselves
    node.AddComponent<MeshFilter>()->sharedMesh = m_batch.mesh;
}

// That of a beam outside the pool goes with its bundle, perhaps before the draw call does.
void FxLinkingEffectDrawCall::takeMaterial(const FxLinkingEffect& effect) {
    m_batch.renderer->setSharedMaterial(effect.material.get());
    m_batch.resource.release();
    if (const FxOne* player = effect.sceneNode()->GetComponentInParent<FxOne>(true)) {
        auto& manager = AssetUtility::ResourceManager::Instance();
        m_batch.resource = {&manager, manager.DuplicateResourceManually(player->resId)};
    }
}

void FxLinkingEffectDrawCall::SetCapacity(std::size_t capacity) {
    m_batch.verts.reserve(capacity);
    m_batch.uvs.reserve(capacity);
    m_batch.colors.reserve(capacity);
    m_batch.indices.reserve(3 * capacity);
}

void FxLinkingEffectDrawCall::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    m_batch.fadingOut.clear();
    // The map is emptied first, so a beam that reaches RemoveLinkingEffectFromDrawCall while
    // stopping finds no range and returns, and the loop runs over a list that no longer changes.
    for (const auto& [effect, range] : std::exchange(m_batch.ranges, {})) effect->Stop(true);
    m_batch.resource.release();
    DestroyImmediate(m_batch.mesh.get());
}

// ---- Ranges

bool FxLinkingEffectDrawCall::AddLinkingEffectToDrawCall(FxLinkingEffect& effect) {
    if (m_batch.ranges.contains(&effect)) return std::erase(m_batch.fadingOut, &effect) > 0;
    const auto segments = static_cast<std::size_t>(effect.numSegments);
    // With 10 segments after 44 vertices, the range covers vertices 44 to 65 and 60 indices. The
    // new indices are zeros and both visible bounds are 0, so nothing is drawn before
    // UpdateDrawCallMesh has seen visible points.
    const MESH_INDEX_INFO range{verts().size(), 2 * segments + 2, indices().size(), 6 * segments};
    m_batch.ranges.emplace(&effect, range);
    m_batch.verts.resize(range.vertsIndexOffset + range.vertsLength);
    m_batch.uvs.resize(verts().size());
    m_batch.colors.resize(verts().size());
    m_batch.indices.resize(range.indicesIndexOffset + range.indicesLength);
    return true;
}

void FxLinkingEffectDrawCall::RemoveLinkingEffectFromDrawCall(FxLinkingEffect& effect) {
    std::erase(m_batch.fadingOut, &effect);
    const auto entry = m_batch.ranges.extract(&effect);
    if (!entry) return;
    const MESH_INDEX_INFO& freed = entry.mapped();
    eraseRange(m_batch.verts, freed.vertsIndexOffset, freed.vertsLength);
    eraseRange(m_batch.uvs, freed.vertsIndexOffset, freed.vertsLength);
    eraseRange(m_batch.colors, freed.vertsIndexOffset, freed.vertsLength);
    eraseRange(m_batch.indices, freed.indicesIndexOffset, freed.indicesLength);
    for (auto& [other, range] : m_batch.ranges) {
        // Ranges in front stay. Those behind move down, as from 44 to 22 when 22 vertices are
        // freed, and since indices hold absolute vertex numbers, they must be written anew.
        if (range.vertsIndexOffset < freed.vertsIndexOffset) continue;
        range.vertsIndexOffset -= freed.vertsLength;
        range.indicesIndexOffset -= freed.indicesLength;
        UpdateMeshIndexInfo(range);
    }
}

void FxLinkingEffectDrawCall::UpdateDrawCallMesh(FxLinkingEffect& effect,
                                                 std::span<const FxLinkingEffect::SEGMENT_DATA> points) {
    const auto entry = m_batch.ranges.find(&effect);
    // Another number of points than the range was made for is ignored, since writing more would
    // spill into the next beam's vertices.
    if (entry == m_batch.ranges.end() || entry->second.vertsLength != 2 * points.size()) return;
    MESH_INDEX_INFO& range = entry->second;
    const auto vertexOf = [&](std::size_t point) { return range.vertsIndexOffset + 2 * point; };

    // These start crossed over, so that without a visible point first isn't below last and no
    // segment counts as drawn.
    std::size_t first = points.size() - 1, last = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const FxLinkingEffect::SEGMENT_DATA& point = points[i];
        if (!point.isVisible()) continue;
        first = std::min(first, i);
        last = i;
        const std::size_t at = vertexOf(i);
        m_batch.verts[at] = point.v1;
        m_batch.verts[at + 1] = point.v2;
        m_batch.uvs[at] = {point.u, point.startV};
        m_batch.uvs[at + 1] = {point.u, point.endV};
        m_batch.colors[at] = m_batch.colors[at + 1] = point.color;
    }

    const auto copyPoint = [&](std::size_t from, std::size_t to) {
        std::copy_n(&m_batch.verts[vertexOf(from)], 2, &m_batch.verts[vertexOf(to)]);
        std::copy_n(&m_batch.uvs[vertexOf(from)], 2, &m_batch.uvs[vertexOf(to)]);
        std::copy_n(&m_batch.colors[vertexOf(from)], 2, &m_batch.colors[vertexOf(to)]);
    };
    // If point 3 is the first visible one, points 0 to 2 take its vertices. This waits until the
    // loop above has written the new values.
    for (std::size_t i = 0; i < first; ++i) copyPoint(first, i);
    for (std::size_t i = last + 1; i < points.size(); ++i) copyPoint(last, i);

    // Indices depend on the offsets and the visible bounds, not on positions, so a beam that
    // merely moves skips the rewrite.
    if (first == range.firstVisible && last == range.lastVisible) return;
    range.firstVisible = first;
    range.lastVisible = last;
    UpdateMeshIndexInfo(range);
}

void FxLinkingEffectDrawCall::UpdateMeshIndexInfo(const MESH_INDEX_INFO& range) {
    int* index = &m_batch.indices[range.indicesIndexOffset];
    for (std::size_t segment = 0; segment < range.indicesLength / 6; ++segment) {
        // The last visible point closes a segment but opens none: with bounds 2 and 5, segments 2,
        // 3 and 4 are drawn. The others get six zeros, which make triangles without area.
        const bool isDrawn = range.firstVisible <= segment && segment < range.lastVisible;
        const auto vertex = static_cast<int>(range.vertsIndexOffset + 2 * segment);
        for (const int corner : {0, 1, 2, 1, 3, 2}) *index++ = isDrawn ? vertex + corner : 0;
    }
}

// ---- The frame

void FxLinkingEffectDrawCall::UpdateFadeOut() {
    std::vector<FxLinkingEffect*>& fading = m_batch.fadingOut;
    if (fading.empty()) return;
    const Time& time = Engine::current().time;
    for (std::size_t i = fading.size(); i-- > 0;) // from the last, since one that ends leaves the list
        if (i < fading.size() && !fading[i]->DrawFadeOut(time.deltaTime)) fading[i]->Stop(true);
    if (indices().empty()) m_batch.lastReleaseTime = time.time;
}

void FxLinkingEffectDrawCall::LateUpdate() {
    UpdateFadeOut();
    if (m_batch.renderer) m_batch.renderer->setEnabled(!indices().empty());
    if (indices().empty()) {
        // lastReleaseTime starts at 0, so once the clock has passed m_cacheTime, a new draw call
        // that has no range yet at its LateUpdate goes at once.
        if (Engine::current().time.time - m_batch.lastReleaseTime >= m_cacheTime)
            DestroyImmediate(sceneNode());
    } else if (m_batch.mesh) {
        refill(*m_batch.mesh, verts(), uvs(), indices());
        m_batch.mesh->setColors32(colors());
    }
}
