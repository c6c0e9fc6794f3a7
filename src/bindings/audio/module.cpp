#include "bindings/audio/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable fmodDebugHelper();
ClassTable fmodResourceInfo();
ClassTable fmodResourceManager();
ClassTable fmodSoundControl();
ClassTable fmodSoundInstance();
ClassTable fmodSoundInstanceManager();
ClassTable studioListener();

const Module& audioModule() {
    static const Module module{
        .classes{
            fmodDebugHelper(),
            fmodResourceInfo(),
            fmodResourceManager(),
            fmodSoundControl(),
            fmodSoundInstance(),
            fmodSoundInstanceManager(),
            studioListener(),
        },
        .enums{},
        .storedOnly{},
    };
    return module;
}

} // namespace Bindings
