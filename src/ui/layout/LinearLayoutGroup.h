/*
 * Declares a stack group whose direction may follow the screen, with one set of look settings for
 * the row and one for the column. The setters change the stored settings and copy the matching
 * look into the base class at once, while the update watches for a turn of the screen.
 */
#pragma once

#include "ui/layout/StackLayoutGroup.h"

namespace OmbraEngine::UI {

enum class LinearLayoutOrientation { ScreenLongSide, ScreenShortSide, Horizontal, Vertial };

// A row or a column, as the screen is held. With split settings each of the two has a look of its own.
class LinearLayoutGroup final : public StackLayoutGroup {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    LinearLayoutOrientation Orientation() const { return m_orientation; }
    void setOrientation(LinearLayoutOrientation orientation) { change(m_orientation, orientation); }
    bool SplitSetting() const { return m_splitSetting; }
    void setSplitSetting(bool splits) { change(m_splitSetting, splits); }

    struct Look {
        OwnRef<RectOffset> padding = make<RectOffset>();
        float spacing = 0;
        TextAnchor childAlignment = TextAnchor::UpperLeft;
        bool childForceExpandWidth = true, childForceExpandHeight = true;
    };

    // One member of one look: look<Axis::Vertical, &Look::spacing>().
    template <auto Member> using Setting = std::remove_cvref_t<decltype(std::declval<Look>().*Member)>;
    template <Axis Direction, auto Member> const Setting<Member>& look() const {
        return m_looks[int(Direction)].*Member;
    }
    // Taken by value and moved on, because the padding is an owned object.
    template <Axis Direction, auto Member> void setLook(Setting<Member> value) {
        change(m_looks[int(Direction)].*Member, std::move(value));
    }

    void Update() override;

private:
    // Measuring and arranging in the base class ask this for the main axis, so it must give the
    // same answer throughout a rebuild.
    Axis direction() const override;
    void applyLook();
    // The look is applied only when the value has really changed. A change to the look of the
    // other direction merely applies the present one again.
    template <class V> void change(V& member, V value) {
        if (set(member, std::move(value))) applyLook();
    }

    LinearLayoutOrientation m_orientation = LinearLayoutOrientation::ScreenLongSide;
    bool m_splitSetting = false;
    // Indexed by Axis: the look at Axis::Vertical is that of the column.
    std::array<Look, 2> m_looks;
    BeginsAnew<std::optional<Axis>> m_lastDirection;
};

} // namespace OmbraEngine::UI
