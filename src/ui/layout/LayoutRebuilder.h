#pragma once

#include "engine/RectTransform.h"
#include "engine/ui/CanvasUpdateRegistry.h"

namespace OmbraEngine::UI {

// Lays out one rectangle, and those below it as far as they take part in layout: widths are asked for from
// the inside out and set from the outside in, and then the heights.
class LayoutRebuilder final : public Object, public ICanvasElement {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // For the next canvas pass, together with all the groups that it stands in. Null does nothing.
    static void MarkForRebuild(RectTransform* rectangle);
    // From this rectangle down. Null does nothing, nor does a rectangle that is being laid out already.
    static void RebuildImmediately(RectTransform* rectangle);
    // It, or a group that it stands in, is being laid out: a new size needs no further rebuild.
    static bool isUnderWay(const RectTransform& rectangle);

    explicit LayoutRebuilder(RectTransform& target) : m_target(&target), m_id(target.GetInstanceID()) {}
    RectTransform* transform() const { return m_target.get(); }
    bool IsDestroyed() const { return !m_target; }
    void Rebuild(CanvasUpdate stage) override;

    std::int32_t GetHashCode() const override { return m_id; }
    bool Equals(const Object* other) const override;
    std::string ToString() const override;

private:
    const Weak<RectTransform> m_target;
    const std::int32_t m_id; // of the target
};

} // namespace OmbraEngine::UI
