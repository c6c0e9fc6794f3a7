/*
 * Makes the tables for model views in windows and for saving photos. ModelView carries most of the
 * work, with properties for its camera and model and methods for placing and capturing. The other
 * two tables are small and stand alone.
 */
#include "host/lua/Class.h"
#include "ui/views/ModelView.h"
#include "ui/views/ModelViewEnhance.h"
#include "ui/views/PhotoUtils.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

ClassTable modelView() {
    using V = ModelView;
    // Names that differ in case lead to different C++ functions: assigning modelObj runs
    // setModelObj, while calling SetModelObj runs the method of that name. viewCamera and UIModel
    // have no setter. SetLayer, ClearStaticState and SetCameraAllowMSAA are called without a view.
    return Class<V>()
        .property<&V::offset, &V::setOffset>("offset")
        .property<&V::rotate, &V::setRotate>("rotate")
        .property<&V::FOV, &V::setFOV>("FOV")
        .property<&V::viewCamera>("viewCamera")
        .property<&V::UIModel>("UIModel")
        .property<&V::modelObj, &V::setModelObj>("modelObj")
        .property<&V::environmentObj, &V::setEnvironmentObj>("environmentObj")
        .property<&V::configModel, &V::setConfigModel>("configModel")
        .function<&V::ClearStaticState>("ClearStaticState")
        .function<&V::SetLayer>("SetLayer")
        .method<&V::SetModelObj>("SetModelObj")
        .method<&V::SetEnvironment>("SetEnvironment")
        .method<&V::AutoPosition>("AutoPosition")
        .method<&V::CaptureHeadIcon>("CaptureHeadIcon")
        .method<&V::CancelCurCapturing>("CancelCurCapturing")
        .method<&V::GetTexture2dFromHeadIcon>("GetTexture2dFromHeadIcon")
        .function<&V::SetCameraAllowMSAA>("SetCameraAllowMSAA");
}

ClassTable modelViewEnhance() {
    // The strings repeat the spelling of the C++ fields, and scripts must use exactly that
    // spelling to reach them.
    return Class<ModelViewEnhance>()
        .field<&ModelViewEnhance::MaxCarmeraDistance>("MaxCarmeraDistance")
        .field<&ModelViewEnhance::MinCarmeraDistance>("MinCarmeraDistance");
}

ClassTable photoUtils() {
    return Class<PhotoUtils>().function<&PhotoUtils::SavePhotoToGallery>("SavePhotoToGallery");
}

} // namespace Bindings
