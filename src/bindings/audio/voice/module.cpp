#include "bindings/audio/voice/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable audioCode();
ClassTable kelvox();
ClassTable speechChat();

const Module& audioVoiceModule() {
    static const Module module{
        .classes{
            audioCode(),
            kelvox(),
            speechChat(),
        },
    };
    return module;
}

} // namespace Bindings
