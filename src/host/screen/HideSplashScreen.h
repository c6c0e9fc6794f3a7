#pragma once

#include "engine/ScriptBehaviour.h"

// Takes away the picture that Android shows while the application starts. Elsewhere there is none.
class HideSplashScreen final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static void Execute();
    void Start() override { Execute(); }
};
