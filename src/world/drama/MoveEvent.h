#pragma once

#include "world/drama/WEvent.h"
#include "world/paths/PathProgress.h"

namespace WDE {

// What the two events that move something along a path have in common. One that has no driver, or a path
// without a curve, warns once and waits. None moves after its drama has ended.
template <class Base> class MoveEvent : public Base {
public:
    using Transform = OmbraEngine::Transform;
    enum class DRIVERTYPE { MAINCAMERA, SCENENODE };   // the main camera takes the path's field of view
    enum class DIRECTIONTYPE { CURVE, POINT, TARGET }; // it looks ahead, as the points do, or at the target

    Weak<Transform> mPath, mDriver, mTarget;
    DIRECTIONTYPE mDirType = DIRECTIONTYPE::CURVE;
    bool isCameraPosAdded = false; // the path begins where the main camera stands

    void BeginMove(bool forward); // from that end
    float percent() const { return m_move.progress.percent; }

protected:
    using Base::Base;
    static std::span<const Field> moveFields();

    virtual DRIVERTYPE driverType() const = 0;
    virtual Transform* driver() const = 0; // may be null
    WPath* path() const;                   // likewise

    void startMoving();
    void OnUpdate() override;

private:
    struct Move {
        PathProgress progress;
        bool firstly = true; // the next update doesn't advance
        bool hasWarned = false;
    };

    void place(Transform& moved, const WPath& way) const;

    NotCopied<Move> m_move;
};

} // namespace WDE
