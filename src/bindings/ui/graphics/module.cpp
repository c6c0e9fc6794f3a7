/*
 * Collects the tables for graphics, masks, pictures and videos into one Module, built once on the
 * first call of uiGraphicsModule(). To add a class, declare its function and call it in the list.
 */
#include "bindings/ui/graphics/module.h"

#include "ui/graphics/SwitchColor.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable canvasSortingOrderHelper();
ClassTable graphic();
ClassTable graphicRaycaster();
ClassTable image();
ClassTable imageSpriteSelector();
ClassTable mask();
ClassTable maskableGraphic();
ClassTable oneSprite();
ClassTable rawImage();
ClassTable rectMask();
ClassTable rendererView();
ClassTable spriteList();
ClassTable spriteListAnimator();
ClassTable uiVideoPlayer();

const Module& uiGraphicsModule() {
    // An enum is given as its script name and one string with the value names separated by spaces.
    // SwitchColor is listed by its Type alone and has no table here.
    static const Module module{
        .classes{
            canvasSortingOrderHelper(),
            graphic(),
            graphicRaycaster(),
            image(),
            imageSpriteSelector(),
            mask(),
            maskableGraphic(),
            oneSprite(),
            rawImage(),
            rectMask(),
            rendererView(),
            spriteList(),
            spriteListAnimator(),
            uiVideoPlayer(),
        },
        .enums{
            {"OmbraEngine.ScaleMode", "Stretch Crop Fit"},
        },
        .storedOnly{
            &SwitchColor::Type,
        },
    };
    return module;
}

} // namespace Bindings
