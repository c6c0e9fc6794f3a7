/*
 * Makes the tables for the plain text label, the line alignment helper and the fading text. Nearly
 * all entries bind a getter, with a setter where scripts may assign. The text property goes
 * through two local functions instead, so that a script may also assign nil. The factories are
 * independent of each other, and the module for this directory calls them.
 */
#include "host/lua/Class.h"
#include "ui/text/FadeText.h"
#include "ui/text/TextLineAlign.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;
using namespace OmbraEngineEx;

namespace Bindings {

namespace {

// Returns the same optional type that setTextOf accepts, so both halves of the property agree on
// one value type. The view owns no characters and must be used before the label's text changes.
std::optional<std::string_view> textOf(Text& label) { return label.text(); }
// An absent value is replaced before the call, so setText gets a string in every case and needs no
// notion of nil.
void setTextOf(Text& label, std::optional<std::string_view> text) { label.setText(text.value_or("")); }

} // namespace

ClassTable text() {
    // The accessors for text are free functions whose first parameter takes the place of the
    // object. The generators, the texture, pixelsPerUnit, the layout sizes and layoutPriority have
    // a getter alone. To a script they are results, which it influences through the writable
    // properties such as font, fontSize or text. GetTextAnchorPivot is bound as a function and
    // needs no label.
    return Class<Text>()
        .property<&Text::cachedTextGenerator>("cachedTextGenerator")
        .property<&Text::cachedTextGeneratorForLayout>("cachedTextGeneratorForLayout")
        .property<&Text::mainTexture>("mainTexture")
        .property<&Text::font, &Text::setFont>("font")
        .property<&textOf, &setTextOf>("text")
        .property<&Text::supportRichText, &Text::setSupportRichText>("supportRichText")
        .property<&Text::resizeTextForBestFit, &Text::setResizeTextForBestFit>("resizeTextForBestFit")
        .property<&Text::resizeTextMinSize, &Text::setResizeTextMinSize>("resizeTextMinSize")
        .property<&Text::resizeTextMaxSize, &Text::setResizeTextMaxSize>("resizeTextMaxSize")
        .property<&Text::alignment, &Text::setAlignment>("alignment")
        .property<&Text::alignByGeometry, &Text::setAlignByGeometry>("alignByGeometry")
        .property<&Text::ellipsisIfNeeded, &Text::setEllipsisIfNeeded>("ellipsisIfNeeded")
        .property<&Text::fontSize, &Text::setFontSize>("fontSize")
        .property<&Text::horizontalOverflow, &Text::setHorizontalOverflow>("horizontalOverflow")
        .property<&Text::verticalOverflow, &Text::setVerticalOverflow>("verticalOverflow")
        .property<&Text::lineSpacing, &Text::setLineSpacing>("lineSpacing")
        .property<&Text::fontStyle, &Text::setFontStyle>("fontStyle")
        .property<&Text::pixelsPerUnit>("pixelsPerUnit")
        .property<&Text::minWidth>("minWidth")
        .property<&Text::preferredWidth>("preferredWidth")
        .property<&Text::flexibleWidth>("flexibleWidth")
        .property<&Text::minHeight>("minHeight")
        .property<&Text::preferredHeight>("preferredHeight")
        .property<&Text::flexibleHeight>("flexibleHeight")
        .property<&Text::layoutPriority>("layoutPriority")
        .method<&Text::IsLegacyTextGenerator>("IsLegacyTextGenerator")
        .method<&Text::FontTextureChanged>("FontTextureChanged")
        .method<&Text::GetGenerationSettings>("GetGenerationSettings")
        .function<&Text::GetTextAnchorPivot>("GetTextAnchorPivot")
        .method<&Text::CalculateLayoutInputHorizontal>("CalculateLayoutInputHorizontal")
        .method<&Text::CalculateLayoutInputVertical>("CalculateLayoutInputVertical");
}

ClassTable textLineAlign() {
    // Both entries are methods, so a script needs a TextLineAlign object to align anything.
    return Class<TextLineAlign>()
        .method<&TextLineAlign::AlignTextFirstLine>("AlignTextFirstLine")
        .method<&TextLineAlign::AlignTextAtLine>("AlignTextAtLine");
}

ClassTable fadeText() {
    // All three values have setters, so an assignment from a script runs FadeText code and does
    // not merely store a number or string.
    return Class<FadeText>()
        .reflectOnly()
        .property<&FadeText::originText, &FadeText::setOriginText>("originText")
        .property<&FadeText::startRatio, &FadeText::setStartRatio>("startRatio")
        .property<&FadeText::endRatio, &FadeText::setEndRatio>("endRatio");
}

} // namespace Bindings
