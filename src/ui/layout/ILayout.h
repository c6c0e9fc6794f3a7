#pragma once

// The parts that components play in a layout. Only those that are active and enabled play them.
namespace OmbraEngine::UI {

// Asks for room for its rectangle. A size below 0 is no wish.
class ILayoutElement {
public:
    // Called before the sizes of that axis are read, after those of the children.
    virtual void CalculateLayoutInputHorizontal() {}
    virtual void CalculateLayoutInputVertical() {}

    virtual float minWidth() { return 0; }
    virtual float preferredWidth() = 0;
    virtual float flexibleWidth() { return -1; } // its weight when spare room is shared out
    virtual float minHeight() { return 0; }
    virtual float preferredHeight() = 0;
    virtual float flexibleHeight() { return -1; }
    virtual int layoutPriority() { return 0; } // among the elements of one node

protected:
    ~ILayoutElement() = default;
};

// Can keep its rectangle out of the parent's group.
class ILayoutIgnorer {
public:
    virtual bool ignoreLayout() const = 0;

protected:
    ~ILayoutIgnorer() = default;
};

// Sets rectangles: all widths are set before any height is asked for. One that is no group sets its own
// rectangle, and does so before the groups of its node.
class ILayoutController {
public:
    virtual void SetLayoutHorizontal() = 0;
    virtual void SetLayoutVertical() = 0;

protected:
    ~ILayoutController() = default;
};

// Sets the rectangles of its children, and is rebuilt when one of them asks for it.
class ILayoutGroup : public ILayoutController {
protected:
    ~ILayoutGroup() = default;
};

} // namespace OmbraEngine::UI
