#pragma once

#include "ui/UIBehaviour.h"
#include "ui/graphics/Modifiers.h"

namespace OmbraEngine::UI {

class Graphic;

// Rewrites the mesh of the graphic on its node, which is built anew whenever the effect comes or goes.
class BaseMeshEffect : public EventSystems::UIBehaviour, public IMeshModifier {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void OnEnable() override { setVerticesDirty(); }
    void OnDisable() override { setVerticesDirty(); }

protected:
    void onAnimated() override { setVerticesDirty(); }

    Graphic* graphic() const; // null when the node has none
    void setVerticesDirty();
};

} // namespace OmbraEngine::UI
