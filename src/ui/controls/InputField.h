#pragma once

#include "engine/TouchScreenKeyboard.h"
#include "ui/controls/InputLines.h"
#include "ui/controls/Selectable.h"
#include "ui/layout/ILayout.h"
#include "ui/text/Text.h"
#include "util/text/CharacterValidation.h"
#include "util/text/EditedText.h"

namespace OmbraEngine {
enum class KeyCode;
struct Event;
} // namespace OmbraEngine
namespace OmbraEngine::EventSystems {
class BaseInput;
}

namespace OmbraEngine::UI {

// Where the player types, with keys, an input method or the soft keyboard. Its label shows as much of the
// text as fits around the caret. Positions and lengths count UTF-16 units.
//
// Keys are worked off among the updates, focus and soft keyboard follow in the late update, and the caret in
// the canvas pass.
class InputField final : public Selectable,
                         public EventSystems::IUpdateSelectedHandler,
                         public EventSystems::IBeginDragHandler,
                         public EventSystems::IDragHandler,
                         public EventSystems::IEndDragHandler,
                         public EventSystems::IPointerClickHandler,
                         public EventSystems::ISubmitHandler,
                         public ICanvasElement,
                         public ILayoutElement {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // ---- The text, and what may go into it: InputField.cpp

    const std::string& text() const { return m_edit.utf8Text(); }
    void setText(std::string_view text);     // unless it has that one
    void replaceText(std::string_view text); // in any case; as far as validation and limit let it in
    bool readOnly = false;                   // for the player
    int characterLimit() const { return m_characterLimit; } // 0 is none
    void setCharacterLimit(int limit);                      // a longer text stays as it is

    // Takes the place of the character validation: gives the character that goes in at that index, or 0.
    NotCopied<std::function<char16_t(std::u16string_view text, int index, char16_t character)>>
        onValidateInput;

    // A content type is a preset for the four below it. Setting one of those makes it Custom.
    enum class ContentType {
        Standard,
        Autocorrected,
        IntegerNumber,
        DecimalNumber,
        Alphanumeric,
        Name,
        EmailAddress,
        Password,
        Pin,
        Custom
    };
    enum class LineType { SingleLine, MultiLineSubmit, MultiLineNewline };
    enum class InputType { Standard, AutoCorrect, Password };
    ContentType contentType() const { return m_contentType; }
    void setContentType(ContentType preset);
    LineType lineType() const { return m_lineType; }
    void setLineType(LineType lines); // plain text, corrected or not, may have any
    InputType inputType() const { return m_inputType; }
    void setInputType(InputType input);
    TouchScreenKeyboardType keyboardType() const { return m_keyboardType; }
    void setKeyboardType(TouchScreenKeyboardType keyboard);
    CharacterValidation characterValidation() const { return m_validation; }
    void setCharacterValidation(CharacterValidation rule) { customise(m_validation, rule); }
    bool multiLine() const;

    // While an input method composes, these lie behind its text, and can't be set.
    int selectionAnchorPosition() const { return m_edit.anchor() + compositionLength(); }
    void setSelectionAnchorPosition(int position);
    int selectionFocusPosition() const { return m_edit.focus() + compositionLength(); }
    void setSelectionFocusPosition(int position);
    void setCaretPosition(int position); // both
    void MoveTextStart(bool shift) { moveAndShow(0, shift); }
    void MoveTextEnd(bool shift) { moveAndShow(m_edit.length(), shift); }

    using SubmitEvent = NamedEvent<"OmbraEngine.UI.InputField+SubmitEvent", std::string>;
    using OnChangeEvent = NamedEvent<"OmbraEngine.UI.InputField+OnChangeEvent", std::string>;
    using OnDisplayRangeChangeEvent =
        NamedEvent<"OmbraEngine.UI.InputField+OnDisplayRangeChangeEvent", int, int, std::string, std::string>;
    OwnEvent<OnChangeEvent> onValueChanged;
    OwnEvent<SubmitEvent> onEndEdit, onConfirmSubmit; // the second follows when the edit was confirmed
    OwnEvent<OnDisplayRangeChangeEvent> onDisplayRangeChanged; // start, end, that part, and the whole

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    // ---- From the beginning of an edit to its end: InputFieldFocus.cpp

    void ActivateInputField(); // the edit begins in the next late update
    void DeactivateInputField(bool confirmSubmit = true);
    bool isFocused() const { return m_state.isFocused; }
    bool wasCanceled() const { return m_state.wasCanceled; }
    bool shouldHideMobileInput() const; // the soft keyboard's own line of text; true where there is none
    void setShouldHideMobileInput(bool hides) { m_hideMobileInput = hides; }

    void OnSelect(BaseEventData* data) override;
    void OnDeselect(BaseEventData* data) override { OnDeselect(data, false); }
    void OnDeselect(BaseEventData* data, bool confirmSubmit);
    void OnSubmit(BaseEventData*) override;
    void OnPointerClick(PointerEventData& pointer) override;
    void LateUpdate() override;

    // ---- Keys: InputFieldKeys.cpp

    void OnUpdateSelected(BaseEventData* data) override;
    void ProcessEvent(const Event& key) { pressKey(key); } // but it ends no edit

    // ---- Label, caret and pointer: InputFieldDisplay.cpp

    Text* textComponent() const { return m_label.get(); }
    void setTextComponent(Text* label);
    Weak<Graphic> placeholder; // shown while there is no text
    char16_t asteriskChar() const { return m_asterisk; }
    void setAsteriskChar(char16_t mask);
    void ForceLabelUpdate();
    int displayRangeStart() const { return m_state.displayed.start; }
    int displayRangeEnd() const { return m_state.displayed.end; }

    float caretBlinkRate = 0.85f; // a second; at 0 it is steady
    int caretWidth() const { return m_caretWidth; }
    void setCaretWidth(int width) { setForCaret(m_caretWidth, width); }
    Color caretColor() const { return m_customCaretColor ? m_caretColor : m_label->color(); }
    void setCaretColor(Color color) { setForCaret(m_caretColor, color); }
    bool customCaretColor() const { return m_customCaretColor; }
    void setCustomCaretColor(bool isCustom) { setForCaret(m_customCaretColor, isCustom); }
    Color selectionColor() const { return m_selectionColor; }
    void setSelectionColor(Color color) { setForCaret(m_selectionColor, color); }
    void Rebuild(CanvasUpdate stage) override;

    float preferredWidth() override;
    float preferredHeight() override;
    int layoutPriority() override { return 1; }

    Vector2 ScreenToLocal(Vector2 screenPoint) const; // into the label's space
    void OnPointerDown(PointerEventData& pointer) override;
    void OnBeginDrag(PointerEventData& pointer) override;
    void OnDrag(PointerEventData& pointer) override;
    void OnEndDrag(PointerEventData& pointer) override;

private:
    void storeText(std::string_view text);
    template <class V> void customise(V& member, V value) {
        if (std::exchange(member, value) != value) setContentType(ContentType::Custom);
    }
    bool validates() const { return onValidateInput || m_validation != CharacterValidation::None; }
    char16_t validated(const InsertionPoint& point, char16_t character) const;
    std::u16string_view withinLimit(std::u16string_view text) const;
    static char16_t withLineFeed(char16_t key); // for any kind of Return
    void tellChange();
    void moveAndShow(int position, bool shift);
    static EventSystems::BaseInput* inputSource(); // null: the engine's own input
    std::u16string composition() const;
    int compositionLength() const { return static_cast<int>(composition().size()); }

    void DoStateTransition(SelectionState state, bool instant) override;
    void takeFocus();
    void openKeyboard();
    void followKeyboard();
    void takeKeyboardText(std::u16string_view typed);
    bool followKeyboardSelection();

    enum class EditState { Continue, Finish };
    EditState pressKey(const Event& key);
    bool pressShortcut(KeyCode key);
    bool moveCaret(const Event& key);
    void moveByLine(bool up, bool shift);
    void change(bool (EditedText::*how)());
    void typeKey(char16_t character);
    void typeIn(char16_t character);
    void copy() const;
    void cut();
    void paste();

    template <class V> void setForCaret(V& member, V value) {
        if (std::exchange(member, value) != value) markCaretDirty();
    }
    bool hasFont() const { return m_label && m_label->font(); }
    void listenToLabel(bool listens);
    void setLabelOverflow();
    void showPlaceholder(bool shown);
    std::u16string wholeText() const;
    InputLines layOut(std::u16string_view text);
    InputLines labelLines() const { return {*m_label->cachedTextGenerator(), multiLine()}; } // as last drawn
    int startThatShows(int caret, std::u16string_view whole, InputLines::Range range);
    std::string show(std::u16string_view whole);
    void restartBlink();
    void blink();
    void markCaretDirty();
    void makeCaretNode();
    void placeCaretNode();
    void updateCaretMaterial();
    void addCaret(VertexHelper& mesh);
    void addSelection(VertexHelper& mesh);
    bool mayDrag(const PointerEventData& pointer) const;
    Vector2 localPoint(const PointerEventData& pointer) const;
    int positionUnder(const PointerEventData& pointer) const;
    void scrollWithDrag();

    EditedText m_edit;
    int m_characterLimit = 0;
    ContentType m_contentType = ContentType::Standard;
    LineType m_lineType = LineType::SingleLine;
    InputType m_inputType = InputType::Standard;
    TouchScreenKeyboardType m_keyboardType = TouchScreenKeyboardType::Default;
    CharacterValidation m_validation = CharacterValidation::None;
    bool m_hideMobileInput = false;

    Weak<Text> m_label;
    Weak<CanvasRenderer> m_caret; // a clone takes over the one that was cloned with it
    char16_t m_asterisk = '*';
    int m_caretWidth = 1;
    bool m_customCaretColor = false;
    Color m_caretColor{50 / 255.0f, 50 / 255.0f, 50 / 255.0f, 1};
    Color m_selectionColor{168 / 255.0f, 206 / 255.0f, 1, 192 / 255.0f};

    struct State {
        bool wantsFocus = false, isFocused = false, wasCanceled = false, hasLookedPressed = false;
        std::string originalText;
        Ref<TouchScreenKeyboard> keyboard;

        Ref<OmbraAction> onLabelVertices, onLabelMaterial;
        Ref<OmbraEngineEx::TextGeneratorEx> generator; // lays out the whole text, the label's only its part
        InputLines::Range displayed;
        bool isRefreshing = false;

        bool madeCaret = false, isCaretOn = false;
        double blinkStart = 0;

        bool isDragging = false;
        Ref<PointerEventData> pointerOutside; // of the label, while it drags
        double nextScroll = 0;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine::UI
