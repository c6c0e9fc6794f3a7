#pragma once

#include "engine/ui/CanvasUpdateRegistry.h"
#include "host/lua/Class.h"
#include "ui/controls/Selectable.h"

// Rows that several controls have.
namespace Bindings {

template <class T> void skipStage(T&, OmbraEngine::CanvasUpdate) {}
template <class T> void skipCompletion(T&) {}

// Of a control that has nothing to do in the canvas pass.
template <class T> LuaInterface::Class<T>& withIdleCanvasHooks(LuaInterface::Class<T>& table) {
    return table.template method<&skipStage<T>>("Rebuild")
        .template method<&skipCompletion<T>>("LayoutComplete")
        .template method<&skipCompletion<T>>("GraphicUpdateComplete");
}

template <class T> LuaInterface::Class<T>& withNeighbours(LuaInterface::Class<T>& table) {
    return table.template method<&T::FindSelectableOnLeft>("FindSelectableOnLeft")
        .template method<&T::FindSelectableOnRight>("FindSelectableOnRight")
        .template method<&T::FindSelectableOnUp>("FindSelectableOnUp")
        .template method<&T::FindSelectableOnDown>("FindSelectableOnDown");
}

} // namespace Bindings
