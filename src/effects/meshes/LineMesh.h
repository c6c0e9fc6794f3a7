#pragma once

#include "effects/EndsWithEffect.h"
#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

// A level strip along a chain of cubic curves, in the space of its node. Each curve is the mesh of a child
// node of its own. Nothing changes until it is repainted.
class LineMesh final : public OmbraEngine::ScriptBehaviour, public EndsWithEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Vector3 = OmbraEngine::Vector3;

    // An anchor of the chain.
    struct CurveInfo {
        static std::span<const Field> fields();
        Vector3 position;
        Vector3 nextCurveOffset, previousCurveOffset; // its handles, from there
        int divideCount = 2;                          // the quads of the curve that begins here
        static constexpr int mostQuads = 10000;
        float width = 1;
    };

    std::vector<CurveInfo> curvePoints;
    Ref<OmbraEngine::Material> m_material;
    float m_uvLength = 1; // the way along which u grows by 1
    float m_widthModifier = 1;
    float m_uvOffset = 0; // only kept

    void SetCurvePointCount(int curvePointCount); // fewer than two are ignored
    // Anchor, handle, handle, anchor and so on; any other number of points is ignored. A curve gets a quad
    // for each five degrees that it turns. The anchors keep their widths.
    void SetBezierPointList(std::vector<Vector3> pointList);
    void RepaintMesh(); // also destroys all other children of its node
    void endWithEffect() override { removePieces(0); }

protected:
    void letGo() override;

private:
    struct Piece {
        Weak<OmbraEngine::SceneNode> node;
        Ref<OmbraEngine::Mesh> mesh;
    };
    struct Strip;

    void InitMesh(std::size_t pieceCount);
    void removePieces(std::size_t kept);
    OmbraEngine::Mesh& clearedPiece(std::size_t index);
    void AddSegmentMesh(Strip& strip, const CurveInfo& from, const CurveInfo& to) const;

    NotCopied<std::vector<Piece>> m_pieces;
};
