/*
 * Marks the vertices of the graphic on the effect's node as dirty, so that its next geometry build
 * runs the mesh modifiers again.
 */
#include "ui/graphics/BaseMeshEffect.h"

#include "engine/SceneNode.h"
#include "ui/graphics/Graphic.h"

namespace OmbraEngine::UI {

constinit TypeInfo BaseMeshEffect::Type{
    describe<BaseMeshEffect, EventSystems::UIBehaviour>("OmbraEngine.UI.BaseMeshEffect")};

Graphic* BaseMeshEffect::graphic() const { return sceneNode()->GetComponent<Graphic>(); }

void BaseMeshEffect::setVerticesDirty() {
    if (Graphic* target = graphic()) target->SetVerticesDirty();
}

} // namespace OmbraEngine::UI
