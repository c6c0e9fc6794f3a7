#pragma once

#include "engine/rendering/Renderer.h"
#include "util/math/AnimationCurve.h"
#include "util/math/Gradient.h"
#include "util/object/OwnRef.h"

namespace OmbraEngine {

// Draws a strip through a list of positions. An index outside of it is refused.
class LineRenderer final : public Renderer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Bounds bounds() const override;

    int positionCount() const { return static_cast<int>(m_positions.size()); }
    void setPositionCount(int count); // new ones lie at the origin
    void SetPositions(std::vector<Vector3> positions) { m_positions = std::move(positions); }
    Vector3 GetPosition(int index) const { return m_positions[checked(index)]; }
    void SetPosition(int index, Vector3 position) { m_positions[checked(index)] = position; }
    void Simplify(float tolerance); // drops the positions without which the line moves no more than this

    void SetWidth(float start, float end);
    void SetColors(Color start, Color end);

    float startWidth = 1, endWidth = 1, widthMultiplier = 1;
    Color startColor = Color::white(), endColor = Color::white();
    OwnRef<AnimationCurve> widthCurve = AnimationCurve::Constant(0, 1, 1);
    OwnRef<Gradient> colorGradient = make<Gradient>();
    int numCornerVertices = 0, numCapVertices = 0;
    bool useWorldSpace = true;
    bool loop = false;
    bool generateLightingData = false;
    int textureMode = 0;
    int alignment = 0;

private:
    std::size_t checked(int index) const;

    std::vector<Vector3> m_positions = std::vector<Vector3>(2);
};

} // namespace OmbraEngine
