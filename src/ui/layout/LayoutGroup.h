#pragma once

#include "ui/layout/ILayout.h"
#include "ui/layout/LayoutBehaviour.h"
#include "ui/layout/LayoutUtility.h"
#include "util/math/RectOffset.h"
#include "util/object/OwnRef.h"
#include "util/text/TextAnchor.h"

namespace OmbraEngine::UI {

// Places the children of its node, and asks for the room that they need together. Positions run from its left
// and from its top edge.
class LayoutGroup : public LayoutBehaviour, public ILayoutElement, public ILayoutGroup {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    RectOffset* padding() const { return m_padding.get(); } // null: none
    void setPadding(RectOffset* padding) { set(m_padding, padding); }
    TextAnchor childAlignment() const { return m_childAlignment; }
    void setChildAlignment(TextAnchor alignment) { set(m_childAlignment, alignment); }

    // As they were last calculated.
    float minWidth() override { return m_width.min; }
    float preferredWidth() override { return m_width.preferred; }
    float flexibleWidth() override { return m_width.flexible; }
    float minHeight() override { return m_height.min; }
    float preferredHeight() override { return m_height.preferred; }
    float flexibleHeight() override { return m_height.flexible; }

    void CalculateLayoutInputHorizontal() override { m_width = measure(Axis::Horizontal); }
    void CalculateLayoutInputVertical() override { m_height = measure(Axis::Vertical); }
    void SetLayoutHorizontal() override { arrange(Axis::Horizontal); }
    void SetLayoutVertical() override { arrange(Axis::Vertical); }

protected:
    virtual LayoutSizes measure(Axis axis) = 0;
    virtual void arrange(Axis axis) = 0;

    static bool isIgnored(const SceneNode& child);
    std::vector<RectTransform*> members() const; // the active children that are not

    float paddingAlong(Axis axis) const;         // of both sides
    float innerSize(Axis axis) const;            // its own, without that
    float startOf(Axis axis, float spare) const; // of what leaves so much of the inner size free
    static void place(RectTransform& child, Axis axis, float position, float size);

private:
    void onSizeChanged() override { setDirtyAfterResize(); }
    void onChildrenChanged() override { setDirty(); }

    OwnRef<RectOffset> m_padding = make<RectOffset>();
    TextAnchor m_childAlignment = TextAnchor::UpperLeft;
    LayoutSizes m_width, m_height;
};

} // namespace OmbraEngine::UI
