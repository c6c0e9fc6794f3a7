/*
 * Describes two drama classes and a group of dialog texts to Lua. Each function returns a
 * ClassTable that pairs C++ members with the names scripts use, and worldDramaModule() collects
 * these tables.
 */
#include "host/lua/Class.h"
#include "world/drama/CGDialogTextGroup.h"
#include "world/drama/CGLuaDrama.h"

using namespace LuaInterface;

namespace Bindings {

// isCameraControlled is bound with a getter and no setter, identity has both, and the other flags
// and distances are bound straight to their fields. reflectOnly() stands in the middle of the
// chain, so moving a member across it can change how that member is registered.
ClassTable wDrama() {
    using D = WDE::WDrama;
    return Class<D>()
        .property<&D::identity, &D::setIdentity>("identity")
        .field<&D::isPlayAsync>("isPlayAsync")
        .field<&D::stopWhenChangeScene>("stopWhenChangeScene")
        .field<&D::showMainUI>("showMainUI")
        .property<&D::isCameraControlled>("isCameraControlled")
        .field<&D::isViewDistanceChanged>("isViewDistanceChanged")
        .field<&D::viewDistanceBuilding>("viewDistanceBuilding")
        .field<&D::viewDistanceSmallBuilding>("viewDistanceSmallBuilding")
        .method<&D::ReleaseResource>("ReleaseResource")
        .method<&D::PlayWithCallback>("PlayWithCallback")
        .reflectOnly()
        .method<&D::IsCreationEventsFinish>("IsCreationEventsFinish")
        .method<&D::IsFinish>("IsFinish")
        .method<&D::CanForceStop>("CanForceStop")
        .method<&D::RestartDrama>("RestartDrama")
        .method<&D::RegisterObject>("RegisterObject")
        .method<&D::UnRegisterObject>("UnRegisterObject")
        .method<&D::GetOmbraObject>("GetOmbraObject");
}

ClassTable cgLuaDrama() {
    using D = CGLuaDrama;
    return Class<D>()
        .method<&D::Stop>("Stop")
        .method<&D::DelayStop>("DelayStop")
        .method<&D::Restart>("Restart");
}

ClassTable cgDialogTextGroup() {
    using G = CGDialogTextGroup;
    return Class<G>()
        .method<&G::SetTextAtIndex>("SetTextAtIndex")
        .method<&G::GetTextComponentAt>("GetTextComponentAt");
}

} // namespace Bindings
