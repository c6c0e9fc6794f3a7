/*
 * Makes the tables for the screen root, scrolling lists, cloned items and the interface helpers.
 * The factories do not call one another, and the module for this directory collects their results.
 * Entries bound with function are called without an object, and those bound with method act on
 * one. Fields reach a member directly, while properties run accessors, which matters when an
 * assignment must have an effect.
 */
#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "host/lua/Class.h"
#include "host/scene/SceneNodeCloner.h"
#include "ui/EventSystem.h"
#include "ui/root/GUIRoot.h"
#include "ui/root/ScrollLayoutElement.h"
#include "ui/root/ScrollRectController.h"
#include "ui/root/UIHelper.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

ClassTable guiRoot() {
    // The whole table is made of functions without a receiver, so scripts work with one shared
    // root and never hold a GUIRoot of their own to call these on. Init and Release are exposed as
    // well, which puts the start and end of that root within reach of scripts.
    return Class<GUIRoot>()
        .function<&GUIRoot::ClearStaticState>("ClearStaticState")
        .function<&GUIRoot::Init>("Init")
        .function<&GUIRoot::Release>("Release")
        .function<&GUIRoot::GetZARNRootObj>("GetZARNRootObj")
        .function<&GUIRoot::GetZARNRoot>("GetZARNRoot")
        .function<&GUIRoot::GetZARNCameraObj>("GetZARNCameraObj")
        .function<&GUIRoot::GetZARNCamera>("GetZARNCamera")
        .function<&GUIRoot::GetZARNEventSystem>("GetZARNEventSystem");
}

ClassTable scrollRectController() {
    using C = ScrollRectController;
    // The strings are the contract with the scripts. Renaming a C++ member changes the pointer
    // here, but the string must stay or scripts no longer find the entry.
    return Class<C>()
        .method<&C::ScrollToBottom>("ScrollToBottom")
        .method<&C::UpdateScrollElementVisibility>("UpdateScrollElementVisibility")
        .method<&C::RequestScrollElement>("RequestScrollElement")
        .method<&C::CacheScrollElement>("CacheScrollElement")
        .method<&C::SetDestroy>("SetDestroy");
}

ClassTable scrollLayoutElement() {
    using E = ScrollLayoutElement;
    // The show and hide handlers are set through methods and not exposed as fields, so a script
    // can replace them but cannot read them back from this table.
    return Class<E>()
        .method<&E::IsRectTransformOverlaps>("IsRectTransformOverlaps")
        .method<&E::SetOnShowFunction>("SetOnShowFunction")
        .method<&E::SetOnHideFunction>("SetOnHideFunction")
        .method<&E::ShowLayoutElement>("ShowLayoutElement")
        .method<&E::HideLayoutElement>("HideLayoutElement")
        .method<&E::GetViewInstance>("GetViewInstance")
        .method<&E::SetVisible>("SetVisible");
}

ClassTable sceneNodeCloner() {
    using C = SceneNodeCloner;
    // Assigning ItemCount runs setItemCount, whereas assigning IsDestroyDisappearedItems or
    // Template just stores the value. DefaultIsDestroyDisappearedItems is static and so shared by
    // all cloners, unlike the field of nearly the same name, which belongs to one.
    return Class<C>()
        .property<&C::ItemCount, &C::setItemCount>("ItemCount")
        .field<&C::IsDestroyDisappearedItems>("IsDestroyDisappearedItems")
        .staticField<&C::DefaultIsDestroyDisappearedItems>("DefaultIsDestroyDisappearedItems")
        .field<&C::Template>("Template")
        .method<&C::Resize>("Resize")
        .method<&C::GetItem>("GetItem");
}

ClassTable uiHelper() {
    using H = UIHelper;
    return Class<H>()
        .function<&H::CopyRectTransform>("CopyRectTransform")
        .function<&H::ScrollToChildObject>("ScrollToChildObject")
        .function<&H::MakeScreenSpaceCanvasCorrectionMatrix>("MakeScreenSpaceCanvasCorrectionMatrix")
        .function<&H::SetVisibleByCanvasGroup>("SetVisibleByCanvasGroup")
        .function<&H::SetLayoutElementVisibleByCanvasGroup>("SetLayoutElementVisibleByCanvasGroup")
        .function<&H::ToggleSceneNodeClonerVisibleByCanvasGroup>("ToggleSceneNodeClonerVisibleByCanvasGroup")
        .function<&H::ToggleLayoutElementClonerVisibleByCanvasGroup>(
            "ToggleLayoutElementClonerVisibleByCanvasGroup");
}

} // namespace Bindings
