#pragma once

#include "util/math/Rect.h"
#include "util/object/TypeInfo.h"
#include "util/object/Weak.h"

#include <optional>
#include <string>

namespace OmbraEngine {

enum class TouchScreenKeyboardType {
    Default,
    ASCIICapable,
    NumbersAndPunctuation,
    NumberPad = 4,
    NamePhonePad = 6,
    EmailAddress
};

struct SelectionRange { // in UTF-16 units
    static TypeInfo Type;
    int start = 0, length = 0;
};

// One editing on a phone's soft keyboard. The platform writes what the player does into its fields.
class TouchScreenKeyboard final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    enum class Status { Visible, Done, Canceled, LostFocus };
    struct Options {
        TouchScreenKeyboardType type = TouchScreenKeyboardType::Default;
        bool autocorrection = true, multiline = false, secure = false, alert = false;
        std::string placeholder;
    };

    static bool isSupported();
    static Ref<TouchScreenKeyboard> Open(std::string text, Options options); // null where it isn't

    Options options;
    std::string text;
    std::optional<SelectionRange> selection; // none: the platform doesn't tell
    Status status = Status::Visible;
    int targetDisplay = 0;

    bool active() const { return status == Status::Visible; }
    void setActive(bool on); // the one that was open until now loses the focus
    bool done() const { return !active(); }
    bool wasCanceled() const { return status == Status::Canceled; }
    bool canGetSelection() const { return selection.has_value(); }
};

// The platform's side of the soft keyboard, a part of the engine.
struct SoftKeyboard {
    bool isSupported = false;
    bool hideInput = false; // its own line of text
    Rect coveredArea;       // while it is shown
    Weak<TouchScreenKeyboard> current;

    bool visible() const { return current && current->active(); }
    Rect area() const { return visible() ? coveredArea : Rect{}; }
};

} // namespace OmbraEngine
