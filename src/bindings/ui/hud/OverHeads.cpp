/*
 * Describes the texts and plates over heads to Lua. Much of what scripts set is static, so one
 * assignment holds for the whole class and not for a single object. uiHudModule() collects the
 * three tables.
 */
#include "engine/rendering/Camera.h"
#include "host/lua/Class.h"
#include "ui/hud/HUDFollowTarget.h"
#include "ui/hud/HUDTextItem.h"
#include "ui/hud/KZPateTextComponent.h"

using namespace LuaInterface;

namespace Bindings {

// The empty constructor row lets a script create an item without arguments and then fill in its
// fields one by one. The other two classes in this file have no such row.
ClassTable hudTextItem() {
    using I = HUDTextItem;
    return Class<I>()
        .field<&I::text>("text")
        .field<&I::offset>("offset")
        .field<&I::color>("color")
        .field<&I::liftTime>("liftTime")
        .field<&I::fontSize>("fontSize")
        .field<&I::moveSpeed>("moveSpeed")
        .field<&I::useGravity>("useGravity")
        .field<&I::canOverlapped>("canOverlapped")
        .field<&I::alphaCurve>("alphaCurve")
        .field<&I::scaleCurve>("scaleCurve")
        .field<&I::useShadow>("useShadow")
        .field<&I::shadowColor>("shadowColor")
        .field<&I::shadowDistance>("shadowDistance")
        .field<&I::shadowUseGraphicAlpha>("shadowUseGraphicAlpha")
        .constructor<>();
}

// Static rows such as maxHeight and hostSortingOrder are shared by the plates; delatPos, objRadius
// and isHost belong to one plate. The spelling "delatPos" is part of what scripts see, so
// correcting it would break scripts that use it.
ClassTable kzPateTextComponent() {
    using P = KZPateTextComponent;
    return Class<P>()
        .staticField<&P::gameCamera>("gameCamera")
        .staticField<&P::hudRoot>("hudRoot")
        .field<&P::delatPos>("delatPos")
        .staticField<&P::maxHeight>("maxHeight")
        .staticField<&P::minHeight>("minHeight")
        .staticField<&P::maxHeightDistance>("maxHeightDistance")
        .field<&P::objRadius>("objRadius")
        .field<&P::isHost>("isHost")
        .staticField<&P::hostSortingOrder>("hostSortingOrder")
        .staticField<&P::nonhostSortingOrder>("nonhostSortingOrder")
        .function<&P::ClearStaticState>("ClearStaticState")
        .function<&P::ClearCache>("ClearCache")
        .method<&P::SetHudTextString2>("SetHudTextString2")
        .method<&P::HoldOnCurPos>("HoldOnCurPos");
}

// visible and target go through setters, while scale, perspective and offset are written directly.
// gameCamera and ClearStaticState also have rows in kzPateTextComponent(), but each row names the
// member through its own class.
ClassTable hudFollowTarget() {
    using F = HUDFollowTarget;
    return Class<F>()
        .property<&F::visible, &F::setVisible>("visible")
        .property<&F::target, &F::setTarget>("target")
        .field<&F::scale>("scale")
        .field<&F::perspective>("perspective")
        .staticField<&F::gameCamera>("gameCamera")
        .staticField<&F::cullDistance>("cullDistance")
        .staticField<&F::cullZDepth>("cullZDepth")
        .staticField<&F::enableSortingOrder>("enableSortingOrder")
        .staticField<&F::deactivateWhenInvisible>("deactivateWhenInvisible")
        .staticField<&F::normalSizeDistance>("normalSizeDistance")
        .staticField<&F::maxSize>("maxSize")
        .staticField<&F::minSize>("minSize")
        .field<&F::offset>("offset")
        .function<&F::ClearStaticState>("ClearStaticState");
}

} // namespace Bindings
