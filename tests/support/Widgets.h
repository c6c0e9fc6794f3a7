#pragma once

#include <string_view>

// For tests that build a screen from Lua, with or without a running game. A parent is a node or any of its
// components.
inline constexpr std::string_view widgetScript = R"(
function add(class, parent) -- a component on a new node, in the middle of the parent if there is one
    local node = SceneNode.SceneNode('n')
    if parent then node:get_transform():SetParent(parent:get_transform(), false) end
    return node:AddComponent(class)
end
function with(part, class, ...) -- adds components to its node, and gives the last
    local added = part:get_sceneNode():AddComponent(class)
    return ... and with(part, ...) or added
end
function box(parent, x, y, width, height) -- a rectangle, from the lower left corner of the parent
    local made = add('RectTransform', parent)
    made:get_sceneNode():set_name('box')
    made:expand_set_anchorMin(0, 0) made:expand_set_anchorMax(0, 0) made:expand_set_pivot(0, 0)
    made:expand_set_anchoredPosition(x, y) made:expand_set_sizeDelta(width, height)
    return made
end
function rounded(number, ...) -- to two decimals
    if number then return math.floor(number * 100 + 0.5) / 100, rounded(...) end
end
destroy = package.loaded['OmbraEngine.Object'].DestroyImmediate
)";
