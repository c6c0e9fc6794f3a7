#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "util/math/AnimationCurve.h"
#include "util/object/OwnRef.h"

// The area that a blade has swept: a line that points forward from its node leaves a ribbon behind. The
// node's way is recorded in a ring, and in each frame the records that are still alive become a mesh in its
// own space.
class SimpleTrail final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Mesh = OmbraEngine::Mesh;

    Ref<OmbraEngine::Material> material; // unless the renderer has one
    float time = 0.2f;                   // the seconds that a record lives
    float minVertexDistance = 0.2f;      // from one record to the next
    int maxInterpolationCount = 4;       // the most that a long move puts between two
    int capacity = 16;                   // to begin with; the ring grows as it needs
    static constexpr int mostAuthoredCapacity = 10000;
    float width = 1;
    OwnRef<OmbraEngine::AnimationCurve> curve =
        OmbraEngine::AnimationCurve::Constant(0, 1, 1); // a factor of it, from new to old
    float curveBia = 0; // a narrower ribbon lies at the node at 0, at the line's far end at 1
    bool flipUV = false;

    Mesh* mesh() const { return m_state.mesh.get(); } // made at need, and destroyed with the trail
    void setMesh(Mesh* mesh) { m_state.mesh = mesh; }

    void SetCapacity(int newCapacity); // unless that is more than before, the trail starts anew

    void Awake() override;
    void OnDisable() override;
    void OnDestroy() override { Destroy(mesh()); }
    void LateUpdate() override;

protected:
    void letGo() override;

private:
    using Vector3 = OmbraEngine::Vector3;

    struct Record {
        static constexpr double never = -std::numeric_limits<double>::infinity();
        Vector3 position, forward, velocity;
        double time = never; // of an empty slot
    };

    const Record& recordOfAge(std::size_t age) const; // 0 is the newest
    bool isAlive(const Record& record) const;
    void write(const Record& record);
    void RecordCurrentPosition(float distanceThreshold);
    bool CalculateMeshData(); // true: there is nothing to draw
    void SetSegment(std::size_t segmentCount);
    void UpdateMesh();

    Weak<OmbraEngine::MeshRenderer> meshRenderer;
    Weak<OmbraEngine::MeshFilter> meshFilter;
    Weak<Mesh> m_givenToFilter; // in a clone the original's, which its own replaces

    struct State {
        std::vector<Record> ring;
        std::size_t nextIndex = 0;
        std::vector<Vector3> verts; // two for each slot; the indices tell how many count
        std::vector<OmbraEngine::Vector2> uvs;
        std::vector<int> triangles;
        Ref<Mesh> mesh;
        bool isSleeping = false;
    };
    NotCopied<State> m_state;
};
