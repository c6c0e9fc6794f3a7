#pragma once

#include "engine/RectTransform.h"
#include "engine/ScriptBehaviour.h"

namespace OmbraEngine::UI {

// Ties each edge of its rectangle to a point on another one. An edge without a target stays where it is.
class EdgeAnchor final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct AnchorPoint {
        static std::span<const Field> fields();
        Weak<RectTransform> target;
        float relative = 0; // from the target's left or bottom edge to the opposite one
        int absolute = 0;   // and on from there, in the units of the parent
    };
    enum class AnchorUpdate { OnEnable, OnUpdate, OnStart };

    AnchorPoint leftAnchor, rightAnchor{{}, 1}, bottomAnchor, topAnchor{{}, 1};
    AnchorUpdate updateAnchors = AnchorUpdate::OnUpdate; // the others: once after each enabling

    void OnEnable() override { m_isDue = true; }
    void Update() override;

private:
    bool needsRectangle() const override { return true; }
    float edgeAt(const AnchorPoint& anchor, Axis axis, Vector2 ownCorner) const; // in the parent's space

    bool m_isDue = true;
};

} // namespace OmbraEngine::UI
