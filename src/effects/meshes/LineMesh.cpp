/*
 * Turns a chain of anchors with Bézier handles into a strip of quads, with one child node and mesh
 * for each curve. RepaintMesh clears away what is surplus, then goes along the chain in order: it
 * empties or makes a piece, lets AddSegmentMesh fill a Strip and moves the arrays into the mesh.
 * The last cross-section of one piece is handed to the next, so the order of the curves matters.
 * Pieces are kept by index and used again at the next repaint.
 */
#include "effects/meshes/LineMesh.h"

#include "effects/FxOne.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "util/Numbers.h"
#include "util/math/Bezier.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo LineMesh::Type{describe<LineMesh, ScriptBehaviour, EndsWithEffect>("LineMesh")};

std::span<const Field> LineMesh::fields() {
    static constexpr Field all[]{
        stored<&LineMesh::m_material>("m_material"),           stored<&LineMesh::m_uvLength>("m_uvLength"),
        stored<&LineMesh::m_widthModifier>("m_widthModifier"), stored<&LineMesh::m_uvOffset>("m_uvOffset"),
        stored<&LineMesh::curvePoints>("curvePoints"),
    };
    return all;
}

std::span<const Field> LineMesh::CurveInfo::fields() {
    static constexpr Field all[]{
        stored<&CurveInfo::position>("position"),
        stored<&CurveInfo::nextCurveOffset>("nextCurveOffset"),
        stored<&CurveInfo::previousCurveOffset>("previousCurveOffset"),
        stored<&CurveInfo::divideCount>("divideCount"),
        stored<&CurveInfo::width>("width"),
    };
    return all;
}

void LineMesh::letGo() {
    m_material = nullptr;
    m_pieces.clear();
}

// ---- The chain

void LineMesh::SetCurvePointCount(int curvePointCount) {
    if (curvePointCount >= 2) curvePoints.resize(static_cast<std::size_t>(curvePointCount));
}

// A handle without a length counts as a right angle.
static int quadsForTurn(Vector3 leaving, Vector3 arriving) {
    const float cosine = std::clamp(dot(leaving.normalized(), arriving.normalized()), -1.0f, 1.0f);
    // Rounding can push the cosine just past 1, where acos gives no number, hence the clamp. A
    // straight curve gets one quad, a turn of 47 degrees gets 1 + 9 = 10.
    return 1 + toInteger<int>(std::acos(cosine) * 57.29578f / 5);
}

void LineMesh::SetBezierPointList(std::vector<Vector3> pointList) {
    // Neighbouring curves share an anchor, so n curves take 3n + 1 points: seven points make two
    // curves and three anchors.
    if (pointList.size() < 4 || pointList.size() % 3 != 1) return;
    curvePoints.resize(pointList.size() / 3 + 1);
    curvePoints.front().position = pointList.front();
    for (std::size_t i = 0; i + 1 < curvePoints.size(); ++i) {
        CurveInfo &from = curvePoints[i], &to = curvePoints[i + 1];
        to.position = pointList[3 * i + 3];
        // Handles are stored relative to their own anchor. The outer handles of the first and last
        // anchor belong to no curve and keep their values.
        from.nextCurveOffset = pointList[3 * i + 1] - from.position;
        to.previousCurveOffset = pointList[3 * i + 2] - to.position;
        // The second handle points back along the curve, so it is negated to give the direction of
        // arrival.
        from.divideCount = quadsForTurn(from.nextCurveOffset, -to.previousCurveOffset);
    }
}

// ---- Its pieces

void LineMesh::InitMesh(std::size_t pieceCount) {
    // The strangers among the children are gathered first, because destroying them in the loop
    // would change the list it walks.
    std::vector<Ref<EngineObject>> doomed;
    for (const Ref<SceneNode>& child : transform()->children())
        if (std::ranges::none_of(m_pieces, [&](const Piece& piece) { return piece.node == child.get(); }))
            doomed.emplace_back(child);
    removePieces(pieceCount);
    for (const Ref<EngineObject>& object : doomed) DestroyImmediate(object.get());
}

// Takes pieces off the end, so those that stay keep their index. They leave the list before their
// nodes and meshes are destroyed.
void LineMesh::removePieces(std::size_t kept) {
    std::vector<Piece> doomed;
    for (; m_pieces.size() > kept; m_pieces.pop_back()) doomed.push_back(std::move(m_pieces.back()));
    for (const Piece& piece : doomed) {
        DestroyImmediate(piece.node.get());
        DestroyImmediate(piece.mesh.get());
    }
}

// Whatever is missing of it is made.
Mesh& LineMesh::clearedPiece(std::size_t index) {
    if (index >= m_pieces.size()) m_pieces.resize(index + 1);
    auto& [node, mesh] = m_pieces[index];
    // Node and mesh are checked separately: the node is held weakly and may have been destroyed by
    // others, while the mesh lives on and is hung on the new node.
    if (!node) {
        node = SceneNode::Create(fmt::format("segment_{}", index), transform());
        node->setHideFlags(DontSave);
        node->AddComponent<MeshRenderer>()->setEnabled(!FxOne::hides(*node));
    }
    if (!mesh) mesh = make<Mesh>();
    mesh->Clear();
    node->getOrAddComponent<MeshFilter>()->sharedMesh = mesh;
    // Set at each repaint, so that a changed m_material also reaches pieces that exist already.
    node->getOrAddComponent<MeshRenderer>()->setSharedMaterial(m_material.get());
    return *mesh;
}

// The quads of one piece, and where the strip has come to: the next quad begins there, so bends have no gaps.
struct LineMesh::Strip {
    struct Section {
        Vector3 right, left;
        float u;
    };
    std::optional<Section> end;
    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uv;
    std::vector<int> triangles;

    void DrawQuad(const Section& to) {
        // There must be an end to start from; AddSegmentMesh sets it before the first quad of the
        // chain.
        const Section from = *std::exchange(end, to);
        // The indices count from the present number of vertices, so they must be added before the
        // four new corners. The second quad of a piece uses 4 to 7. Quads share no vertices, which
        // lets each have its own normal.
        for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(int(vertices.size()) + corner);
        vertices.insert(vertices.end(), {from.right, from.left, to.left, to.right});
        uv.insert(uv.end(), {{from.u, 0}, {from.u, 1}, {to.u, 1}, {to.u, 0}});
        normals.insert(normals.end(), 4, cross(from.right - from.left, from.left - to.left));
    }
};

void LineMesh::AddSegmentMesh(Strip& strip, const CurveInfo& from, const CurveInfo& to) const {
    if (from.divideCount < 1 || from.divideCount > CurveInfo::mostQuads)
        throw InvalidOperationException(
            fmt::format("divide number is invalid. divide : {}", from.divideCount));
    const auto pointAt = [&](float t) {
        return MapEditor::Bezier::GetPoint(from.position, from.position + from.nextCurveOffset,
                                           to.position + to.previousCurveOffset, to.position, t);
    };
    for (int quad = 0; quad < from.divideCount; ++quad) {
        const float t0 = float(quad) / float(from.divideCount),
                    t1 = float(quad + 1) / float(from.divideCount);
        // The sideways direction comes from the chord of this quad. At its start it matters just
        // for the first quad of the chain, since later ones begin at the section where the last
        // one ended.
        const Vector3 a = pointAt(t0), b = pointAt(t1), left = MapEditor::Bezier::GetXZOthogonalVector(a, b);
        const auto sectionAt = [&](Vector3 middle, float t, float u) {
            // Between widths 1 and 3, halfway along and with a modifier of 1, the strip is 2 wide
            // and reaches 1 to either side.
            const Vector3 half = left * (lerp(from.width, to.width, t) * m_widthModifier / 2);
            return Strip::Section{middle - half, middle + half, u};
        };
        if (!strip.end) strip.end = sectionAt(a, t0, 0);
        // u runs on across the pieces. With an m_uvLength of 2, a quad of length 3 adds 1.5.
        strip.DrawQuad(sectionAt(b, t1, strip.end->u + distanceBetween(a, b) / m_uvLength));
    }
}

void LineMesh::RepaintMesh() {
    // The size is unsigned, so an empty chain must not reach the subtraction.
    InitMesh(curvePoints.empty() ? 0 : curvePoints.size() - 1);
    std::optional<Strip::Section> end;
    for (std::size_t i = 0; i + 1 < curvePoints.size(); ++i) {
        Mesh& mesh = clearedPiece(i);
        Strip strip{end};
        AddSegmentMesh(strip, curvePoints[i], curvePoints[i + 1]);
        end = strip.end;
        mesh.setVertices(std::move(strip.vertices));
        mesh.setTriangles(std::move(strip.triangles));
        mesh.uv = std::move(strip.uv);
        mesh.normals = std::move(strip.normals);
    }
}
