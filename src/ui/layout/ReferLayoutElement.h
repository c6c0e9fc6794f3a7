#pragma once

#include "host/events/Subscription.h"
#include "ui/layout/ILayout.h"
#include "ui/layout/LayoutBehaviour.h"
#include "ui/layout/LayoutUtility.h"
#include "ui/layout/RectContent.h"

namespace OmbraEngine::UI {

// Asks for the room that a content elsewhere in the tree asks for: a frame that grows with its text.
class ReferLayoutElement final : public LayoutBehaviour, public ILayoutElement, public ILayoutIgnorer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    RectContent* referRectContent() const { return m_content.get(); }
    void setReferRectContent(RectContent* content);
    RectTransform* referRectTransform() const { return m_content ? m_content->rectTransform() : nullptr; }
    bool ignoreLayout() const override { return m_ignoreLayout; }
    void setIgnoreLayout(bool ignores) { set(m_ignoreLayout, ignores); }

    struct Rule {
        bool enableMin = false, enableMax = false;
        float min = 0; // in place of the content's
        float max = 0; // for what the content asks
        float bias = 0;
    };

    // One member of the rule for one axis: rule<Axis::Vertical, &Rule::bias>().
    template <auto Member> using Setting = std::remove_cvref_t<decltype(std::declval<Rule>().*Member)>;
    template <Axis Along, auto Member> Setting<Member> rule() const { return m_rules[int(Along)].*Member; }
    template <Axis Along, auto Member> void setRule(Setting<Member> value) {
        set(m_rules[int(Along)].*Member, value);
    }

    float minWidth() override { return sizes(Axis::Horizontal).min; }
    float preferredWidth() override { return sizes(Axis::Horizontal).preferred; }
    float flexibleWidth() override { return 0; }
    float minHeight() override { return sizes(Axis::Vertical).min; }
    float preferredHeight() override { return sizes(Axis::Vertical).preferred; }
    float flexibleHeight() override { return 0; }
    int layoutPriority() override { return 1; }
    void CalculateLayoutInputHorizontal() override;
    void CalculateLayoutInputVertical() override { CalculateLayoutInputHorizontal(); }

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    LayoutSizes sizes(Axis axis);
    void listen();

    Weak<RectContent> m_content;
    bool m_ignoreLayout = false;
    std::array<Rule, 2> m_rules;
    OmbraEngineEx::Events::Subscription m_changes; // of the content

    struct State {
        bool hasHeard = false;
        bool isAsking = false; // the content, which may lead back to it
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine::UI
