#pragma once

#include "engine/ScriptBehaviour.h"

// What hears of a click on a collider of its node, or of one below it.
class AbstractColliderComponent : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual void OnClick() = 0;
    virtual void OnClickEx(int clickType) = 0; // 0 for a touch; 1, 2 or 3 for a button of the mouse
};
