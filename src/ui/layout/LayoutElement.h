/*
 * Holds sizes set by hand and answers the layout's questions with them. Nothing is calculated: the
 * getters return the members as they are, and the inherited calculation steps stay empty. Each
 * setter goes through set(), which asks for a rebuild only if the value differs.
 */
#pragma once

#include "ui/layout/ILayout.h"
#include "ui/layout/LayoutBehaviour.h"

namespace OmbraEngine::UI {

// Says by hand how much room its node asks for, or takes it out of the layout.
class LayoutElement final : public LayoutBehaviour, public ILayoutElement, public ILayoutIgnorer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // While this is true, LayoutGroup::members() leaves the node out, so the parent's group
    // neither measures nor places it.
    bool ignoreLayout() const override { return m_ignoreLayout; }
    void setIgnoreLayout(bool ignores) { set(m_ignoreLayout, ignores); }
    float minWidth() override { return m_minWidth; }
    void setMinWidth(float width) { set(m_minWidth, width); }
    float minHeight() override { return m_minHeight; }
    void setMinHeight(float height) { set(m_minHeight, height); }
    float preferredWidth() override { return m_preferredWidth; }
    void setPreferredWidth(float width) { set(m_preferredWidth, width); }
    float preferredHeight() override { return m_preferredHeight; }
    void setPreferredHeight(float height) { set(m_preferredHeight, height); }
    float flexibleWidth() override { return m_flexibleWidth; }
    void setFlexibleWidth(float weight) { set(m_flexibleWidth, weight); }
    float flexibleHeight() override { return m_flexibleHeight; }
    void setFlexibleHeight(float weight) { set(m_flexibleHeight, weight); }
    int layoutPriority() override { return m_layoutPriority; }
    void setLayoutPriority(int priority) { set(m_layoutPriority, priority); }

private:
    bool m_ignoreLayout = false;
    // All sizes start below 0, which means no wish; a 0 would be a real request for no room.
    float m_minWidth = -1, m_minHeight = -1;
    float m_preferredWidth = -1, m_preferredHeight = -1;
    float m_flexibleWidth = -1, m_flexibleHeight = -1;
    // One above the default of ILayoutElement, which is 0.
    int m_layoutPriority = 1;
};

} // namespace OmbraEngine::UI
