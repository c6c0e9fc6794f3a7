#pragma once

#include "engine/rendering/RendererWatcher.h"

// Lets the mesh renderer on its node follow the look of the sea while a camera sees it.
class Seawater final : public OmbraEngine::RendererWatcher {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void OnBecameVisible() override;
    void OnBecameInvisible() override;
};
