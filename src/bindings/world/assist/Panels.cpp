/*
 * Describes the sound, orientation and canvas visibility components, and a rect transform
 * debugger, to Lua. The functions are independent of each other and hold no state; each builds and
 * returns a new table whose rows bind members directly, without wrappers.
 */
#include "host/lua/Class.h"
#include "world/assist/PlaySound.h"
#include "world/assist/PlayToggleSound.h"
#include "world/assist/RectTransformDebugger.h"
#include "world/assist/ScreenOrientationSelector.h"
#include "world/assist/SyncCanvasVisibility.h"

using namespace LuaInterface;
using namespace OmbraAssist;

namespace Bindings {

ClassTable playSound() {
    using S = PlaySound;
    return Class<S>()
        .field<&S::SoundPath>("SoundPath")
        .field<&S::PlayOnStart>("PlayOnStart")
        .field<&S::ShouldNotPlay>("ShouldNotPlay")
        .method<&S::Play>("Play")
        .method<&S::Stop>("Stop");
}

// The table has two sound paths and no PlayOnStart or Play, so scripts written for PlaySound do
// not carry over unchanged.
ClassTable playToggleSound() {
    using S = PlayToggleSound;
    return Class<S>()
        .field<&S::SoundPathOn>("SoundPathOn")
        .field<&S::SoundPathOff>("SoundPathOff")
        .field<&S::ShouldNotPlay>("ShouldNotPlay")
        .method<&S::PlayToggle>("PlayToggle")
        .method<&S::PlayOn>("PlayOn")
        .method<&S::PlayOff>("PlayOff")
        .method<&S::Stop>("Stop");
}

// info is a getter with no setter, so a script can read it but not assign it.
ClassTable rectTransformDebugger() {
    return Class<RectTransformDebugger>().reflectOnly().property<&RectTransformDebugger::info>("info");
}

// Both properties have getters alone, while landscapeElements and portraitElements are plain
// fields that scripts can also assign.
ClassTable screenOrientationSelector() {
    using S = ScreenOrientationSelector;
    return Class<S>()
        .property<&S::orientation>("orientation")
        .property<&S::onOrientationChange>("onOrientationChange")
        .field<&S::landscapeElements>("landscapeElements")
        .field<&S::portraitElements>("portraitElements");
}

ClassTable syncCanvasVisibility() {
    using V = SyncCanvasVisibility;
    return Class<V>()
        .field<&V::Target>("Target")
        .field<&V::AlphaTweenSpeed>("AlphaTweenSpeed")
        .field<&V::HideWhenTargetDeactive>("HideWhenTargetDeactive")
        .method<&V::Refresh>("Refresh")
        .method<&V::SetToDestValue>("SetToDestValue")
        .method<&V::Rebuild>("Rebuild")
        .method<&V::LayoutComplete>("LayoutComplete")
        .method<&V::GraphicUpdateComplete>("GraphicUpdateComplete");
}

} // namespace Bindings
