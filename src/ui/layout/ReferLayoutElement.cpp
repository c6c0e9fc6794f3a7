/*
 * Passes the wishes of a content elsewhere on to the layout that this element stands in, after
 * applying a minimum, a maximum and a bias for each axis. Before its sizes are read in a rebuild,
 * it has the content laid out. Between rebuilds it listens to the content's changes, notes them in
 * a flag and marks itself dirty in the late update.
 */
#include "ui/layout/ReferLayoutElement.h"

#include "ui/layout/LayoutRebuilder.h"
#include "util/Restore.h"
#include "util/object/Field.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo ReferLayoutElement::Type{
    describe<ReferLayoutElement, EventSystems::UIBehaviour>("OmbraEngine.UI.ReferLayoutElement")};

namespace {

template <Axis Along, auto Member> constexpr Field storedRule(std::string_view name) {
    return stored<&ReferLayoutElement::rule<Along, Member>, &ReferLayoutElement::setRule<Along, Member>>(
        name);
}

} // namespace

std::span<const Field> ReferLayoutElement::fields() {
    using enum Axis;
    static constexpr Field all[]{
        stored<&ReferLayoutElement::m_ignoreLayout>("m_IgnoreLayout"),
        stored<&ReferLayoutElement::m_content>("m_ReferRectContent"),
        storedRule<Horizontal, &Rule::enableMin>("m_EnableMinWidth"),
        storedRule<Horizontal, &Rule::min>("m_MinWidth"),
        storedRule<Horizontal, &Rule::enableMax>("m_EnableMaxWidth"),
        storedRule<Horizontal, &Rule::max>("m_MaxWidth"),
        storedRule<Horizontal, &Rule::bias>("m_WidthBias"),
        storedRule<Vertical, &Rule::enableMin>("m_EnableMinHeight"),
        storedRule<Vertical, &Rule::min>("m_MinHeight"),
        storedRule<Vertical, &Rule::enableMax>("m_EnableMaxHeight"),
        storedRule<Vertical, &Rule::max>("m_MaxHeight"),
        storedRule<Vertical, &Rule::bias>("m_HeightBias"),
    };
    return all;
}

LayoutSizes ReferLayoutElement::sizes(Axis axis) {
    const Rule rule = m_rules[std::size_t(axis)];
    const RectTransform* referred = referRectTransform();
    if (!referred) {
        // A minimum of 100 with a bias of 10 gives 110 as the minimum and 120 as the preferred
        // size.
        const float min = (rule.enableMin ? rule.min : 0) + rule.bias;
        return {min, min + rule.bias, 0}; // windows were made with the bias counted twice
    }
    LayoutSizes asked;
    // If the content's elements lead back here, the inner call finds the flag set and answers from
    // zero sizes, which ends the circle. The flag is shared by both axes.
    if (!m_state.isAsking) {
        const Restore asking(m_state.isAsking, true);
        asked = LayoutUtility::sizesOf(*referred, axis);
    }
    const auto limited = [&](float size) { return rule.enableMax ? std::min(size, rule.max) : size; };
    // An enabled minimum replaces the content's and is not held to the maximum. With a minimum of
    // 20, a maximum of 200 and a bias of 10, a content that prefers 300 yields 30 and 210.
    return {(rule.enableMin ? rule.min : limited(asked.min)) + rule.bias,
            limited(asked.preferred) + rule.bias, 0};
}

void ReferLayoutElement::CalculateLayoutInputHorizontal() {
    // The content may lie outside the tree being rebuilt, so its own rebuild is run here;
    // otherwise the sizes could rest on an old layout. If it is under way already, or there is
    // none, nothing happens.
    LayoutRebuilder::RebuildImmediately(referRectTransform());
}

void ReferLayoutElement::setReferRectContent(RectContent* content) {
    if (m_content == content) return;
    m_content = content;
    listen();
    setDirty();
}

void ReferLayoutElement::listen() {
    if (m_content && isActiveAndEnabled())
        m_changes.begin(m_content->onChanged, this, [this] { m_state.hasHeard = true; });
    else
        m_changes.end();
}

void ReferLayoutElement::OnEnable() {
    listen();
    LayoutBehaviour::OnEnable();
}

void ReferLayoutElement::OnDisable() {
    LayoutBehaviour::OnDisable();
    m_changes.end();
}

void ReferLayoutElement::LateUpdate() {
    if (std::exchange(m_state.hasHeard, false)) setDirty();
}

} // namespace OmbraEngine::UI
