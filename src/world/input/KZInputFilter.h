/*
 * Declares the base that a controller calls once a tick through Tick, and the kinds of filter it
 * can ask for.
 */
#pragma once

#include "engine/rendering/Camera.h"

class KZInputCtrl;

enum e_InputFilter_Type { INPUTFILTER_TYPE_INVALID, INPUTFILTER_TYPE_HP };

// Decides what the touches of a controller mean.
class KZInputFilter : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    const e_InputFilter_Type filterType;
    virtual bool Tick(float /*deltaTime*/) { return true; }

protected:
    KZInputFilter(e_InputFilter_Type kind, KZInputCtrl* ctrl);
    static OmbraEngine::Camera* Cam() { return OmbraEngine::Camera::main(); }

    // Weak, because the controller holds its filter by Ref, and a strong reference back would
    // close a cycle.
    const Weak<KZInputCtrl> Ctrl;
};
