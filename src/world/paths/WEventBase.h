#pragma once

#include "engine/ScriptBehaviour.h"

namespace WDE {

// The base of all that a drama is made of: its events, its paths and their points.
class WEventBase : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

protected:
    WEventBase() = default;
};

} // namespace WDE
