/*
 * Finds the blades near a place and makes them shake. A place becomes a row and a column, then a
 * blade's number through the grid and grassIdOffset. Shakes wait in a queue, one entry for each
 * blade, until LateUpdate writes them into the mesh and empties it. The patch is on the manager's
 * list from Awake to OnDestroy, and the manager's shakes come in through the ShakeAt that takes a
 * size.
 */
#include "environment/grass/InteractiveGrass.h"

#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/rendering/MeshFilter.h"
#include "environment/grass/InteractiveGrassManager.h"
#include "util/Numbers.h"
#include "util/math/Stored.h"

#include <cfloat>
#include <unordered_set>

using namespace OmbraEngine;

constinit TypeInfo InteractiveGrass::Type{describe<InteractiveGrass, ScriptBehaviour>("InteractiveGrass")};

std::span<const Field> InteractiveGrass::fields() {
    using G = InteractiveGrass;
    static constexpr Field all[]{
        stored<&G::IsSparse>("IsSparse"),
        stored<&G::eachGrassVerticeCount>("eachGrassVerticeCount"),
        stored<&G::topGrassIDs>("topGrassIDs"),
        stored<&G::shakeTimeMultiplier>("shakeTimeMultiplier"),
        stored<&G::xCount>("xCount"),
        stored<&G::zCount>("zCount"),
        stored<&G::size>("size"),
        stored<&G::sizeInput>("sizeInput"),
        stored<&G::grassSize>("grassSize"),
        stored<&G::heightMultiply>("heightMultiply"),
        stored<&G::sizeRandom>("sizeRandom"),
        stored<&G::rotateRandom>("rotateRandom"),
        stored<&G::uvLayout>("uvLayout"),
        stored<&G::grassesMask>("grassesMask"),
        stored<&G::grassIdOffset>("grassIdOffset"),
        stored<&G::uvWeights>("uvWeights"),
    };
    return all;
}

namespace {

// Evenly spaced samples along one side of a square, but only those that can lie on a row of cells. They are
// more than half a cell apart, so there are hardly more than two for each cell, however large the square is.
struct GrassSamples {
    // With a side of 0.5 and cells of 0.5, last is 1 and the step 0.25, so the samples lie 0.25
    // before the middle and on it. The far edge itself gets no sample. The limit of FLT_MAX keeps
    // the step a usable number when the division overflows.
    GrassSamples(float middle, float side, int cells, float cellSize) {
        const double last = std::trunc(std::min(side / cellSize, FLT_MAX)), corner = middle - side / 2;
        step = side / (last + 1);
        // The limits are those of IsLocalPosInRange, half a cell before the first place and half a
        // cell after the last. Rounding outwards may let in a sample too many, which
        // GetIDByLocalPos turns down, but loses none.
        const double from = std::max(0.0, std::floor((-0.5 * cellSize - corner) / step));
        const double to = std::min(last, std::ceil(((cells - 0.5) * cellSize - corner) / step));
        first = corner + step * from;
        // Zero or less when the square misses the patch; the loops over the samples then do
        // nothing.
        count = toInteger<std::int64_t>(std::min(to - from + 1, 2.0 * cells + 3));
    }
    float operator[](std::int64_t i) const {
        return static_cast<float>(first + step * static_cast<double>(i));
    }

    double first, step;
    std::int64_t count;
};
constexpr std::int64_t maxSamples = 1 << 20; // of one shake: more would stop the frame

} // namespace

void InteractiveGrass::Awake() {
    if (Mesh* mesh = ownMesh()) mesh->MarkDynamic();
    UpdateGrassLineInfos();
    InteractiveGrassManager::AddInteractiveGrass(*this);
}

void InteractiveGrass::OnDestroy() { InteractiveGrassManager::RemoveInteractiveGrass(*this); }

Mesh* InteractiveGrass::ownMesh() const {
    MeshFilter* filter = sceneNode()->GetComponent<MeshFilter>();
    return filter && filter->sharedMesh ? filter->mesh() : nullptr;
}

// ---- The layout

void InteractiveGrass::SetGrassParameters(int columns, int rows, float spacing, int verticesPerBlade,
                                          std::vector<int> tips) {
    xCount = columns;
    zCount = rows;
    size = spacing;
    eachGrassVerticeCount = verticesPerBlade;
    topGrassIDs = std::move(tips);
    UpdateGrassLineInfos();
}

// Has to follow each change of xCount, zCount or the mask, or a sparse patch shakes the wrong
// blades.
void InteractiveGrass::UpdateGrassLineInfos() { grassIdOffset = grid().rowOffsets(); }

Ref<Mesh> InteractiveGrass::Create(const Terrain* terrain) {
    const GrassBuilder builder{grid(),     size,         grassSize, heightMultiply,
                               sizeRandom, rotateRandom, uvLayout,  uvWeights};
    // If this throws, the offsets stay as they were, in step with the old mesh.
    Ref<Mesh> mesh = builder.Create(*sceneNode(), terrain);
    UpdateGrassLineInfos();
    return mesh;
}

// Even rows have their places at whole multiples of the size, so the patch begins half a cell
// before zero: 10 cells of 0.5 reach from -0.25 to 4.75, both ends included.
bool InteractiveGrass::IsLocalPosInRange(Vector3 localPos) const {
    const auto within = [this](float place, int cells) {
        return place + size / 2 >= 0 && place + size / 2 <= size * static_cast<float>(cells);
    };
    return size > 0 && within(localPos.x, xCount) && within(localPos.z, zCount);
}

int InteractiveGrass::GetIDByCoord(int x, int z) const { return grid().GetIDByCoord(x, z, grassIdOffset); }

int InteractiveGrass::GetIDByLocalPos(Vector3 localPos) const {
    // An empty patch has to leave here, since the clamp below needs at least one column.
    if (!IsLocalPosInRange(localPos) || grid().cellCount() == 0) return -1;
    // In an odd row column x lies at (x - 0.5) * size, hence 1 is added and not 0.5. With a size
    // of 0.5, the place x 0.7, z 0.5 is in row 1 and gives 2.4, so column 2, which lies at 0.75.
    // At the right edge the sum reaches xCount, and the clamp brings it back to the last column.
    const int z = toInteger<int>(localPos.z / size + 0.5f);
    const int x = z % 2 == 1 ? std::clamp(toInteger<int>(localPos.x / size + 1), 0, xCount - 1)
                             : toInteger<int>(localPos.x / size + 0.5f);
    // A patch that isn't sparse ignores its mask, even if it has one: its blades are numbered like
    // its cells.
    return IsSparse ? GetIDByCoord(x, z) : GrassGrid{xCount, zCount, nullptr}.GetIDByCoord(x, z, {});
}

std::vector<int> InteractiveGrass::GetIDsByLocalPos(Vector3 localPos, float influencedSize) const {
    std::vector<int> ids;
    std::unordered_set<int> found;
    const auto sample = [&](Vector3 place) {
        // Neighbouring samples often hit the same blade; the set lets it into the list once.
        if (const int id = GetIDByLocalPos(place); id >= 0 && found.insert(id).second) ids.push_back(id);
    };
    if (influencedSize == 0) {
        sample(localPos);
    } else if (influencedSize > 0 && std::isfinite(influencedSize) && isFinite(localPos) && size > 0) {
        const GrassSamples xs(localPos.x, influencedSize, xCount, size);
        const GrassSamples zs(localPos.z, influencedSize, zCount, size);
        // Dividing keeps the product of the two counts from overflowing, and the test for zero
        // comes first because of the division.
        if (xs.count > 0 && zs.count > maxSamples / xs.count) return {};
        for (std::int64_t i = 0; i < xs.count; ++i)
            for (std::int64_t j = 0; j < zs.count; ++j) sample({xs[i], 0, zs[j]});
    }
    return ids;
}

// ---- Shakes

bool InteractiveGrass::takesShakes() const { return !m_shakes.disabled && sceneNode()->activeInHierarchy(); }

bool InteractiveGrass::ShakeAt(Vector3 position, float amount, float influencedSize) {
    if (!takesShakes()) return false;
    const std::vector<int> ids =
        GetIDsByLocalPos(transform()->InverseTransformPoint(position), influencedSize);
    for (const int id : ids) {
        // A blade that is passed over here still counts for the result, so the manager doesn't
        // offer the same shake to another patch.
        if (IsIDJustShaked(id)) continue;
        Shake(id, shakeTimeMultiplier * amount * Random::Range(0.9f, 1.1f));
        m_shakes.recent[m_shakes.nextRecent] = {id, Engine::current().time.time};
        m_shakes.nextRecent = (m_shakes.nextRecent + 1) % m_shakes.recent.size();
    }
    return !ids.empty();
}

bool InteractiveGrass::IsIDJustShaked(int grassID) const {
    const double now = Engine::current().time.time;
    // Unused entries have the number -1, which no blade has.
    return std::ranges::any_of(m_shakes.recent, [&](const RecentShake& shake) {
        return shake.grassID == grassID && now - shake.time < 1;
    });
}

// True means that the place is within the patch, even if no blade stands there. This one neither
// asks nor fills the list of recent shakes.
bool InteractiveGrass::ShakeAt(Vector3 position, float amount) {
    const Vector3 localPos = transform()->InverseTransformPoint(position);
    if (!takesShakes() || !IsLocalPosInRange(localPos)) return false;
    ShakeAtLocal(localPos, amount);
    return true;
}

void InteractiveGrass::ShakeAtLocal(Vector3 localPos, float amount) {
    if (const int id = GetIDByLocalPos(localPos); id >= 0) Shake(id, shakeTimeMultiplier * amount);
}

void InteractiveGrass::Shake(int grassID, float amount) {
    // The size of the queue before the push is the place that a new entry gets. A blade that is
    // already queued keeps its entry and the larger amount: 0.5 and then 0.3 leave 0.5.
    const auto [place, isNew] = m_shakes.places.try_emplace(grassID, m_shakes.queued.size());
    if (isNew) m_shakes.queued.push_back({grassID, amount});
    float& queued = m_shakes.queued[place->second].amount;
    queued = std::max(queued, amount);
}

void InteractiveGrass::LateUpdate() {
    Mesh* mesh = m_shakes.queued.empty() ? nullptr : ownMesh();
    // Without a mesh to write to, the queue is kept for a later frame.
    if (!mesh || mesh->secondCoordinates.empty()) return;
    const auto now = static_cast<float>(Engine::current().time.timeSinceLevelLoad());
    for (const auto& [id, amount] : m_shakes.queued) {
        const Vector4 shake{Random::value() + amount * 10, now};
        for (const int tip : topGrassIDs) {
            // With 8 vertices to a blade, blade 3 begins at vertex 24, and its tips 2, 3, 6 and 7
            // are 26, 27, 30 and 31. The sum is made in 64 bits and checked, as neither the
            // numbers nor the tips have to fit the mesh.
            const std::int64_t vertex = std::int64_t{eachGrassVerticeCount} * id + tip;
            if (vertex >= 0 && vertex < std::ssize(mesh->secondCoordinates))
                mesh->secondCoordinates[vertex] = shake;
        }
    }
    m_shakes.queued.clear();
    m_shakes.places.clear();
}
