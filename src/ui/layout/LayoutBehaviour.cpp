/*
 * Passes changes on to LayoutRebuilder, except those that come from a disabled component or a
 * running layout.
 */
#include "ui/layout/LayoutBehaviour.h"

#include "ui/layout/LayoutRebuilder.h"

namespace OmbraEngine::UI {

// Goes past setDirty(), whose test for being enabled could swallow this last request.
void LayoutBehaviour::OnDisable() { LayoutRebuilder::MarkForRebuild(rectTransform()); }

void LayoutBehaviour::setDirty() {
    if (isActiveAndEnabled()) LayoutRebuilder::MarkForRebuild(rectTransform());
}

void LayoutBehaviour::setDirtyAfterResize() {
    if (!LayoutRebuilder::isUnderWay(*rectTransform())) setDirty();
}

} // namespace OmbraEngine::UI
