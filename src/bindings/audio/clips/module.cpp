#include "bindings/audio/clips/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable soundCacheMan();
ClassTable soundOne();

const Module& audioClipsModule() {
    static const Module module{
        .classes{
            soundCacheMan(),
            soundOne(),
        },
        .enums{},
        .storedOnly{},
    };
    return module;
}

} // namespace Bindings
