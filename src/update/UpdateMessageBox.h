#pragma once

#include "update/UIPanelUpdateMessageBox.h"
#include "update/UpdateTypes.h"

// A text with no button, one or two. One without a button stays for good.
namespace UpdateMessageBox {

// Returns at once. Two buttons do nothing without a callback. It throws when there is no template.
using Callback = std::function<void(MessageBoxResult)>;
UIPanelUpdateMessageBox* Show(const std::string& message, MessageBoxType type = MessageBoxType::OK,
                              const Callback& callback = {});
void OnClickMessageBoxButton(UIPanelUpdateMessageBox& panel, const Callback& callback,
                             MessageBoxResult result);

// These end when the box is closed. The second shows the translation of its text.
OmbraEngine::Routine Pop(std::string message, MessageBoxType type, Result* result = nullptr);
OmbraEngine::Routine popText(std::string_view origin, MessageBoxType type, Result* result = nullptr);

// The start goes no further: these never end, even if somebody destroys the box.
OmbraEngine::Routine endWith(std::string_view origin);
OmbraEngine::Routine waitForever();

} // namespace UpdateMessageBox
