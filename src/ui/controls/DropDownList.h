#pragma once

#include "ui/controls/DropDown.h"

// Builds the open list of a drop-down.
namespace OmbraEngine::UI::DropDownList {

const char* faultOfTemplate(const DropDown& owner); // null when it will do

// Beside the template and in front of all else; it stays inactive until it is filled.
SceneNode& cloneTemplate(DropDown& owner);

// Covers the canvas right behind the list, and closes that when it is clicked.
SceneNode& addBlocker(DropDown& owner, const SceneNode& list, const Canvas& root);

// Gives it its entries and its size, turns it to the side where the canvas has room, and shows it.
void fill(DropDown& owner, SceneNode& list, const Canvas& root);

} // namespace OmbraEngine::UI::DropDownList
