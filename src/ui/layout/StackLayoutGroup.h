#pragma once

#include "ui/layout/LayoutGroup.h"

namespace OmbraEngine::UI {

// Puts its children in a row or in a column. Each gets its minimum, then a share of what it prefers beyond
// that, and then of the rest by its flexible weight.
class StackLayoutGroup : public LayoutGroup {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct Stacking {
        float spacing = 0;
        bool childForceExpandWidth = true, childForceExpandHeight = true; // a weight of at least 1
        bool childControlWidth = true, childControlHeight = true;         // off: they keep their own size

        bool operator==(const Stacking&) const = default;
    };
    const Stacking& stacking() const { return m_stacking; }
    void setStacking(const Stacking& stacking) { set(m_stacking, stacking); }

protected:
    virtual Axis direction() const = 0;

private:
    struct Member {
        Ref<RectTransform> rectangle;
        LayoutSizes sizes;
    };
    template <auto Setting> auto setting() const { return m_stacking.*Setting; }
    template <auto Setting>
    void setSetting(std::remove_cvref_t<decltype(std::declval<Stacking>().*Setting)> value) {
        set(m_stacking.*Setting, value);
    }

    LayoutSizes measure(Axis axis) override;
    void arrange(Axis axis) override;
    bool controls(Axis axis) const;
    std::vector<Member> wishesAlong(Axis axis) const;
    LayoutSizes sumOf(const std::vector<Member>& members) const; // with the gaps between them
    void arrangeAlong(Axis axis, const std::vector<Member>& members);
    void arrangeAcross(Axis axis, const std::vector<Member>& members);
    void placeInSlot(const Member& member, Axis axis, float position, float room) const;

    Stacking m_stacking;

    // In a rebuild the children are asked once for each axis: from measuring to arranging, their wishes wait
    // here.
    NotCopied<std::array<std::vector<Member>, 2>> m_measured;
};

class HorizontalLayoutGroup final : public StackLayoutGroup {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

private:
    Axis direction() const override { return Axis::Horizontal; }
};

class VerticalLayoutGroup final : public StackLayoutGroup {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

private:
    Axis direction() const override { return Axis::Vertical; }
};

} // namespace OmbraEngine::UI
