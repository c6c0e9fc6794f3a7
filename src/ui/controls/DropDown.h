#pragma once

#include "ui/controls/Selectable.h"
#include "ui/graphics/Image.h"
#include "ui/text/Text.h"

namespace OmbraEngine::UI {

// Shows one of its options, and opens a list of all of them to choose from.
//
// The list is a clone of the template, an inactive node with a toggle somewhere below it. That toggle is
// cloned for each option, and its parent takes the height of them all.
class DropDown final : public Selectable,
                       public EventSystems::IPointerClickHandler,
                       public EventSystems::ISubmitHandler,
                       public EventSystems::ICancelHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct OptionData final : Object {
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }
        static std::span<const Field> fields();

        std::string text;
        Ref<Sprite> image;
    };
    static void showOption(const OptionData* option, Text* text, Image* image); // any of them may be null
    using Options = std::vector<Ref<OptionData>>;                               // a null one shows nothing

    const Options& options() const { return m_options; }
    void setOptions(const Options& options); // and empties the caption, until it is refreshed
    void AddOptions(const Options& options);
    void addTexts(const std::vector<std::string>& texts);
    void addSprites(const std::vector<Sprite*>& sprites);
    void ClearOptions() { setOptions({}); }

    int value() const { return m_value; }
    void setValue(int index); // the nearest that there is; without options, nothing
    using DropDownEvent = NamedEvent<"OmbraEngine.UI.DropDown+DropDownEvent", int>;
    OwnEvent<DropDownEvent> onValueChanged;

    Text* captionText() const { return m_captionText.get(); }
    void setCaptionText(Text* text);
    Image* captionImage() const { return m_captionImage.get(); }
    void setCaptionImage(Image* image);
    void RefreshShownValue();

    Weak<RectTransform> listTemplate;
    Weak<Text> itemText; // these two lie on or below its toggle
    Weak<Image> itemImage;

    void Show(); // a template that won't do is an error in the log
    void Hide();

    void OnPointerClick(PointerEventData&) override { Show(); }
    void OnSubmit(BaseEventData*) override { Show(); }
    void OnCancel(BaseEventData*) override { Hide(); }

    void Awake() override;
    void Start() override { RefreshShownValue(); }
    void OnDisable() override;

private:
    int nearestIndex(int index) const;
    bool close(); // whether it was open

    Options m_options;
    int m_value = 0;
    Weak<Text> m_captionText;
    Weak<Image> m_captionImage;

    struct Open {
        Weak<SceneNode> list, blocker;
    };
    NotCopied<Open> m_open;
};

} // namespace OmbraEngine::UI
