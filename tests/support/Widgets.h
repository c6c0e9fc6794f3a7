#pragma once

#include <string_view>

// For tests that build a screen from Lua. Places count from the lower left corner of the parent.
inline constexpr std::string_view widgetScript = R"(
function box(parent, x, y, width, height) -- a rectangle
    local made = SceneNode.SceneNode('box'):AddComponent('RectTransform')
    made:SetParent(parent:get_transform(), false)
    made:expand_set_anchorMin(0, 0) made:expand_set_anchorMax(0, 0) made:expand_set_pivot(0, 0)
    made:expand_set_anchoredPosition(x, y) made:expand_set_sizeDelta(width, height)
    return made
end
function with(part, class, ...) -- adds components to its node, and gives the last
    local added = part:get_sceneNode():AddComponent(class)
    return ... and with(part, ...) or added
end
function rounded(number, ...) -- to two decimals
    if number then return math.floor(number * 100 + 0.5) / 100, rounded(...) end
end
)";
