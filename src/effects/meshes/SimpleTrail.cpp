/*
 * Draws a ribbon behind a moving node. A ring holds records of where the node was, which way it
 * faced and when; LateUpdate adds the present one, CalculateMeshData turns those still alive into
 * pairs of vertices, newest first, and UpdateMesh hands them to the filter. nextIndex is the slot
 * for the next record, so the newest lies just before it and the oldest at it. Awake has to size
 * the ring before anything can be recorded.
 */
#include "effects/meshes/SimpleTrail.h"

#include "effects/FxOne.h"
#include "effects/MeshRefill.h"
#include "engine/Engine.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo SimpleTrail::Type{describe<SimpleTrail, ScriptBehaviour>("SimpleTrail")};

std::span<const Field> SimpleTrail::fields() {
    static constexpr Field all[]{
        stored<&SimpleTrail::material>("material"),
        stored<&SimpleTrail::time>("time"),
        stored<&SimpleTrail::minVertexDistance>("minVertexDistance"),
        stored<&SimpleTrail::width>("width"),
        stored<&SimpleTrail::flipUV>("flipUV"),
        stored<&SimpleTrail::capacity>("capacity"),
        stored<&SimpleTrail::curve>("curve"),
        stored<&SimpleTrail::curveBia>("curveBia"),
        stored<&SimpleTrail::maxInterpolationCount>("maxInterpolationCount"),
    };
    return all;
}

void SimpleTrail::Awake() {
    meshRenderer = sceneNode()->getOrAddComponent<MeshRenderer>();
    if (FxOne::hides(*sceneNode())) meshRenderer->setEnabled(false);
    meshFilter = sceneNode()->getOrAddComponent<MeshFilter>();
    // RecordCurrentPosition divides by this distance, so it must stay above 0.
    minVertexDistance = std::max(0.01f, minVertexDistance);
    time = std::max(0.05f, time);
    // The limit holds for the capacity set beforehand; write may still let the ring grow beyond
    // it.
    if (capacity > mostAuthoredCapacity) {
        Log::error(fmt::format("{} has a capacity of {}, which is cut to {}", ToString(), capacity,
                               mostAuthoredCapacity));
        capacity = mostAuthoredCapacity;
    }
    SetCapacity(capacity);
}

void SimpleTrail::OnDisable() {
    // The slots stay but are emptied, so that after enabling no ribbon stretches from the old
    // place to the new. Clearing isSleeping makes the next LateUpdate refresh the mesh even if
    // there is nothing to show.
    std::ranges::fill(m_state.ring, Record{});
    m_state.isSleeping = false;
}

void SimpleTrail::letGo() {
    material = nullptr;
    m_state.mesh = nullptr;
}

void SimpleTrail::LateUpdate() {
    if (m_state.ring.empty()) return; // there was no room for it
    if (transform()->hasChanged()) RecordCurrentPosition(minVertexDistance);
    const bool sleeps = CalculateMeshData();
    // The mesh is refreshed while the trail lives and once more as it falls asleep, which wipes
    // out the last ribbon. After that it rests until there are two live records again.
    if (!std::exchange(m_state.isSleeping, sleeps) || !sleeps) UpdateMesh();
}

// ---- The ring

// The new slots open up where the next record goes, so the others keep their order.
void SimpleTrail::SetCapacity(int newCapacity) {
    constexpr int plenty = 2048;
    std::vector<Record>& ring = m_state.ring;
    const std::size_t before = ring.size(), slots = static_cast<std::size_t>(std::max(newCapacity, 2));
    // Growing keeps the records; the same or a smaller number of slots empties the ring.
    if (slots <= before) {
        ring.clear();
        m_state.nextIndex = 0;
    }
    m_state.verts.resize(2 * slots);
    m_state.uvs.resize(2 * slots);
    // With D A B C and the next slot at A, the oldest, growing to eight gives D, four empty slots,
    // A B C. Writing goes on right after D.
    ring.insert(ring.begin() + static_cast<std::ptrdiff_t>(m_state.nextIndex), slots - ring.size(), {});
    capacity = static_cast<int>(slots);

    if (slots <= before) {
        Log::warning(fmt::format("SetCapacity newCapacity: {}  oriCapacity: {}", slots, before));
        Log::warning(fmt::format("Resize Error: oriSize: {}, new Size: {}", before, slots));
    }
    if (slots > plenty)
        Log::warning(
            fmt::format("SimpleTrail capacity: {}  instanceID: {}", slots, sceneNode()->GetInstanceID()));
}

const SimpleTrail::Record& SimpleTrail::recordOfAge(std::size_t age) const {
    const std::size_t slots = m_state.ring.size();
    // Adding the slots first keeps the unsigned sum from going below 0: of eight slots with
    // nextIndex 0, age 0 is slot 7.
    return m_state.ring[(m_state.nextIndex + slots - 1 - age) % slots];
}

bool SimpleTrail::isAlive(const Record& record) const {
    return Engine::current().time.time < record.time + time;
}

void SimpleTrail::write(const Record& record) {
    // The slot to be overwritten holds the oldest record. If that is still alive the ring doubles,
    // and nextIndex then points to an empty slot.
    if (isAlive(m_state.ring[m_state.nextIndex])) SetCapacity(2 * int(m_state.ring.size()));
    m_state.ring[m_state.nextIndex] = record;
    m_state.nextIndex = (m_state.nextIndex + 1) % m_state.ring.size();
}

// A long move is rounded off: between its ends lies the mean of the straight way and of where the speeds at
// both ends would have led.
void SimpleTrail::RecordCurrentPosition(float distanceThreshold) {
    // This is a copy because write may grow the ring and move its records.
    const Record last = recordOfAge(0);
    Record now{transform()->position(), transform()->forward().normalized(), {}, Engine::current().time.time};
    if (!isFinite(now.position)) return;
    if (last.time == Record::never) return write(now);

    const float distance = distanceBetween(last.position, now.position);
    if (distance < distanceThreshold) return;
    const auto elapsed = float(now.time - last.time);
    // Two records at the same time leave the velocity at its default instead of dividing by 0.
    if (elapsed > 0) now.velocity = (now.position - last.position) / elapsed;

    // A move of 0.35 with a minimum of 0.1 gets three records between its ends, at a quarter, a
    // half and three quarters. The cap is applied before the conversion, so a huge leap cannot
    // overflow the int.
    const double steps = std::floor(distance / minVertexDistance);
    const int between = steps >= 1 ? int(std::min<double>(steps, maxInterpolationCount)) : 0;
    for (int i = 0; i < between; ++i) {
        const float r = float(i + 1) / (float(between) + 1);
        const Vector3 carriedOn = last.position + last.velocity * (elapsed * r);
        const Vector3 takenBack = now.position - now.velocity * (elapsed * (1 - r));
        // The time is spread as well, so that these records expire one after another.
        write({(lerp(carriedOn, takenBack, r) + lerp(last.position, now.position, r)) / 2,
               lerp(last.forward, now.forward, r).normalized(), lerp(last.velocity, now.velocity, r),
               last.time + elapsed * r});
    }
    write(now);
}

// ---- The mesh

bool SimpleTrail::CalculateMeshData() {
    curveBia = clamp01(curveBia);
    std::size_t alive = 0;
    while (alive < m_state.ring.size() && isAlive(recordOfAge(alive))) ++alive;
    // One segment whose four corners coincide shows nothing. There is room for it, since
    // SetCapacity makes at least two slots.
    if (alive < 2) {
        std::fill_n(m_state.verts.begin(), 4, Vector3{});
        std::fill_n(m_state.uvs.begin(), 4, Vector2{});
        SetSegment(1);
        return true;
    }

    // The records are in world space while the mesh moves with the node, so all live vertices are
    // converted anew each time.
    const Matrix4x4 toLocal = transform()->worldToLocalMatrix();
    const float scale = transform()->lossyScale().z, nearV = flipUV ? 0 : 1;
    for (std::size_t age = 0; age < alive; ++age) {
        const Record& record = recordOfAge(age);
        const float r = float(age) / float(alive - 1), share = (curve ? curve->Evaluate(r) : 1) * scale;
        // curveBia decides which edge gives way as the ribbon narrows. With a width of 2, a share
        // of 0.5 and a bias of 0.5, the edges lie at 0.5 and 1.5, in the middle; with a bias of 0
        // the near edge stays put.
        const Vector3 nearEdge = record.position + record.forward * (curveBia * width * (1 - share));
        m_state.verts[2 * age] = toLocal.MultiplyPoint3x4(nearEdge);
        m_state.verts[2 * age + 1] = toLocal.MultiplyPoint3x4(nearEdge + record.forward * (share * width));
        m_state.uvs[2 * age] = {std::min(r, 0.95f), nearV};
        m_state.uvs[2 * age + 1] = {std::min(r, 0.95f), 1 - nearV};
    }
    // Vertices past the live ones keep old values, but no triangle refers to them.
    SetSegment(alive - 1);
    return false;
}

void SimpleTrail::SetSegment(std::size_t segmentCount) {
    constexpr int vertexIdInEachSegment[]{0, 1, 2, 2, 1, 3};
    std::vector<int>& indices = m_state.triangles;
    const std::size_t known = indices.size();
    indices.resize(6 * segmentCount);
    // An index depends on its position alone, so those already there stay valid and just the new
    // ones are filled in. The second segment gets 2, 3, 4, 4, 3, 5 and shares two vertices with
    // the first.
    for (std::size_t i = known; i < indices.size(); ++i)
        indices[i] = vertexIdInEachSegment[i % 6] + int(i / 6 * 2);
}

void SimpleTrail::UpdateMesh() {
    Ref<Mesh>& shape = m_state.mesh;
    if (!shape) {
        shape = make<Mesh>();
        shape->MarkDynamic();
    }
    refill(*shape, m_state.verts, m_state.uvs, m_state.triangles);
    // The filter gets the mesh if it has none or still holds the one given to it from here; a mesh
    // that others have put there stays.
    if (meshFilter && meshFilter->sharedMesh != shape &&
        (!meshFilter->sharedMesh || m_givenToFilter == meshFilter->sharedMesh.get()))
        m_givenToFilter = meshFilter->sharedMesh = shape;
    if (meshRenderer && !meshRenderer->sharedMaterial()) meshRenderer->setSharedMaterial(material.get());
}
