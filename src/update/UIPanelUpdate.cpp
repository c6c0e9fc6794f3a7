/*
 * Fills the update's panel. Awake finds the widgets by their paths, and the show methods then
 * write to them and pass the same texts on to GameUpdateManager. showSizes and showShareOf both
 * end in showProgress: one starts from two sizes, the other from a fraction and a total. Awake
 * must have run before them, because they use the widgets without a check.
 */
#include "update/UIPanelUpdate.h"

#include "host/scene/KZOmbraHelper.h"
#include "ui/controls/Slider.h"
#include "ui/text/Text.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateHelpers.h"
#include "util/Numbers.h"

using namespace OmbraEngine;

constinit TypeInfo UIPanelUpdate::Type{describe<UIPanelUpdate, ScriptBehaviour>("UIPanelUpdate")};

void UIPanelUpdate::Awake() {
    sub_groupAll = KZOmbraHelper::RequireChild(*sceneNode(), "Widget");
    sub_progress = KZOmbraHelper::RequireChildComponent<UI::Slider>(*sub_groupAll, "Progress/ProgressBar");
    sub_statusText = KZOmbraHelper::RequireChildComponent<UI::Text>(*sub_groupAll, "Progress/Txt_State");
    sub_progressText = KZOmbraHelper::RequireChildComponent<UI::Text>(*sub_groupAll, "Progress/Txt_Progress");
}

void UIPanelUpdate::showStatus(const std::string& status) {
    sub_statusText->setText(status);
    GameUpdateManager::Instance().OnSetStatus(status);
}

void UIPanelUpdate::showProgress(double fraction, const std::string& amounts) {
    sub_progress->setValue(static_cast<float>(fraction));
    sub_progressText->setText(amounts);
    GameUpdateManager::Instance().OnSetProgress(amounts);
}

void UIPanelUpdate::showSizes(std::int64_t finished, std::int64_t total) {
    showProgress(ProgramUpdate::fractionOf(finished, total),
                 ProgramUpdate::FormatProgressSize(finished, total));
}

void UIPanelUpdate::showShareOf(double fraction, std::int64_t total) {
    // Works back from the fraction to a size: 0.25 of 4096 gives 1024. With a total of 0 or less
    // the text stays empty, while the bar still gets the fraction.
    const auto finished = toInteger<std::int64_t>(fraction * static_cast<double>(total));
    showProgress(fraction, total > 0 ? ProgramUpdate::FormatProgressSize(finished, total) : "");
}
