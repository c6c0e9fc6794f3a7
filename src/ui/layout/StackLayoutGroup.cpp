/*
 * Arranges children in a row or a column in two phases for each axis. Measuring collects what the
 * children ask for, adds it up along the direction or takes the largest across it, and during a
 * rebuild keeps the list. Arranging takes that list, or collects anew, and gives each child a slot
 * and a place in it. Along the direction the room is divided among the children; across it each
 * child has the whole room to itself.
 */
#include "ui/layout/StackLayoutGroup.h"

#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/LayoutRebuilder.h"
#include "util/object/Field.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo StackLayoutGroup::Type{
    describe<StackLayoutGroup, LayoutGroup>("OmbraEngine.UI.StackLayoutGroup")};
constinit TypeInfo HorizontalLayoutGroup::Type{
    describe<HorizontalLayoutGroup, StackLayoutGroup>("OmbraEngine.UI.HorizontalLayoutGroup")};
constinit TypeInfo VerticalLayoutGroup::Type{
    describe<VerticalLayoutGroup, StackLayoutGroup>("OmbraEngine.UI.VerticalLayoutGroup")};

std::span<const Field> StackLayoutGroup::fields() {
    using G = StackLayoutGroup;
    static constexpr Field all[]{
        stored<&G::setting<&Stacking::spacing>, &G::setSetting<&Stacking::spacing>>("spacing"),
        stored<&G::setSetting<&Stacking::childForceExpandWidth>>("childForceExpandWidth"),
        stored<&G::setSetting<&Stacking::childForceExpandHeight>>("childForceExpandHeight"),
        stored<&G::setSetting<&Stacking::childControlWidth>>("childControlWidth"),
        stored<&G::setSetting<&Stacking::childControlHeight>>("childControlHeight"),
    };
    return all;
}

namespace {

// A child's fitter has its turn after the group: what counts is the size that it is going to give.
LayoutSizes ownSizeOf(const RectTransform& child, Axis axis) {
    const auto* fitter = child.sceneNode()->GetComponent<ContentSizeFitter>();
    // Without an active fitter, or when that leaves this axis alone, the present size of the child
    // counts.
    const auto fitted = fitter && fitter->isActiveAndEnabled() ? fitter->fittedSize(axis) : std::nullopt;
    const float size = fitted.value_or(along(axis, child.sizeDelta()));
    return {size, size, 0};
}

} // namespace

bool StackLayoutGroup::controls(Axis axis) const {
    return axis == Axis::Horizontal ? m_stacking.childControlWidth : m_stacking.childControlHeight;
}

// One entry for each active child that is not ignored, in the order of the children, which is also
// the order of placing.
std::vector<StackLayoutGroup::Member> StackLayoutGroup::wishesAlong(Axis axis) const {
    const bool expands =
        axis == Axis::Horizontal ? m_stacking.childForceExpandWidth : m_stacking.childForceExpandHeight;
    std::vector<Member> wishes;
    wishes.reserve(transform()->children().size());
    LayoutUtility::forEachChild(*sceneNode(), [&](const SceneNode& node, RectTransform& child) {
        if (isIgnored(node)) return;
        LayoutSizes sizes = controls(axis) ? LayoutUtility::sizesOf(child, axis) : ownSizeOf(child, axis);
        // Forced expansion raises the weight to at least 1, so children without a wish for more
        // share the spare room equally, while a weight of 3 still gets three times as much.
        if (expands) sizes.flexible = std::max(sizes.flexible, 1.0f);
        wishes.push_back({&child, sizes});
    });
    return wishes;
}

LayoutSizes StackLayoutGroup::sumOf(const std::vector<Member>& members) const {
    // Three members with a spacing of 10 have gaps of 20. The empty case is set apart because
    // size() - 1 would wrap around to a huge number.
    const float gaps = members.empty() ? 0 : m_stacking.spacing * float(members.size() - 1);
    LayoutSizes sum{gaps, gaps, 0};
    for (const auto& [rectangle, sizes] : members)
        sum = {sum.min + sizes.min, sum.preferred + sizes.preferred, sum.flexible + sizes.flexible};
    return sum;
}

LayoutSizes StackLayoutGroup::measure(Axis axis) {
    std::vector<Member> members = wishesAlong(axis);
    LayoutSizes all;
    if (axis == direction())
        all = sumOf(members);
    else
        for (const auto& [rectangle, sizes] : members)
            all = {std::max(all.min, sizes.min), std::max(all.preferred, sizes.preferred),
                   std::max(all.flexible, sizes.flexible)};
    // Kept only when an arrange step of the running rebuild can use it. A list from a measurement
    // at another time could be out of date by then.
    if (LayoutRebuilder::isUnderWay(*rectTransform())) m_measured[std::size_t(axis)] = std::move(members);
    // The flexible size is a weight and not a length, so no padding is added.
    return {all.min + paddingAlong(axis), all.preferred + paddingAlong(axis), all.flexible};
}

void StackLayoutGroup::arrange(Axis axis) {
    // Taken out, so that each measurement serves once and no pointers to children outlive the
    // step.
    std::vector<Member> members = std::exchange(m_measured[std::size_t(axis)], {});
    // Empty when nothing was measured in this rebuild, or when there are no members, in which case
    // asking again costs little.
    if (members.empty()) members = wishesAlong(axis);
    if (axis == direction())
        arrangeAlong(axis, members);
    else
        arrangeAcross(axis, members);
}

void StackLayoutGroup::arrangeAlong(Axis axis, const std::vector<Member>& members) {
    const LayoutSizes sum = sumOf(members);
    const float room = innerSize(axis), spare = std::max(0.0f, room - sum.preferred);
    // How far the members can grow from minimum to preferred. With minimums of 20 and 40,
    // preferred sizes of 50 and 100 and a gap of 10, the sums are 70 and 160; a room of 115 gives
    // 0.5, hence sizes of 35 and 70, which fill it together with the gap.
    const float towardsPreferred = inverseLerp(sum.min, sum.preferred, room);
    // With 40 to spare and weights of 1 and 3, each unit of weight is worth 10, so the members get
    // 10 and 30 more.
    const float perWeight = sum.flexible > 0 ? spare / sum.flexible : 0;

    // Weights use up the spare room, so the row starts at the edge. Without weights the room stays
    // over and the alignment decides how much of it comes first.
    float position = startOf(axis, sum.flexible > 0 ? 0 : spare);
    const std::vector<Ref<SceneNode>>& children = transform()->children();
    for (std::size_t i = 0; const Member& member : members) {
        // The index counts members while the list also holds ignored children, so it may lag
        // behind; for a mere hint to the cache that does no harm.
        LayoutUtility::fetchAhead(children, i++);
        const LayoutSizes& sizes = member.sizes;
        const float size = lerp(sizes.min, sizes.preferred, towardsPreferred) + sizes.flexible * perWeight;
        placeInSlot(member, axis, position, size);
        position += size + m_stacking.spacing;
    }
}

void StackLayoutGroup::arrangeAcross(Axis axis, const std::vector<Member>& members) {
    const float room = innerSize(axis);
    const std::vector<Ref<SceneNode>>& children = transform()->children();
    for (std::size_t i = 0; const Member& member : members) {
        LayoutUtility::fetchAhead(children, i++);
        const LayoutSizes& sizes = member.sizes;
        // In a room of 100 a preferred 60 stays 60, a flexible child gets 100, and a minimum of
        // 120 is kept although it sticks out.
        const float size = std::max(sizes.min, sizes.flexible > 0 ? room : std::min(room, sizes.preferred));
        placeInSlot(member, axis, startOf(axis, room - size), size);
    }
}

void StackLayoutGroup::placeInSlot(const Member& member, Axis axis, float position, float room) const {
    // A child whose size is not controlled keeps it and is shifted within its slot: a size of 60
    // in a slot of 100, with a share of 0.5 before it, starts 20 further on.
    const float size = controls(axis) ? room : member.sizes.preferred;
    place(*member.rectangle, axis, position + (room - size) * along(axis, shareBefore(childAlignment())),
          size);
}

} // namespace OmbraEngine::UI
