#pragma once

// The windows of the update, among the built-in assets: they are needed before there is any bundle.
namespace UpdateTemplates {

inline constexpr const char* background = "ui/prefab/UI_Update_Background";
inline constexpr const char* errorTip = "ui/prefab/UI_EntryErrorTip";
inline constexpr const char* panel = "ui/prefab/UI_Update";
inline constexpr const char* messageBox = "ui/prefab/UI_Update_MessageBox";
inline constexpr const char* choice = "ui/prefab/UI_Update_Confirm";

inline constexpr const char* styleTitle = "how to update?"; // of the choice between the game and the store

void add(); // to the running engine

} // namespace UpdateTemplates
