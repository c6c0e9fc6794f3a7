#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/CameraListener.h"

// Stands for geometry: it paints into what the camera on its node has just cleared.
struct Painter final : OmbraEngine::ScriptBehaviour, OmbraEngine::CameraListener {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::function<void(ColorImage&)> paint;

    void OnPostRender() override { paint(OmbraEngine::Graphics::current().activeSurface().write()); }
};
inline constinit TypeInfo Painter::Type{describe<Painter, OmbraEngine::ScriptBehaviour>("Painter")};
