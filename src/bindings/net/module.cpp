/*
 * Gathers the five class tables for the game session, the octet types and the binary reader and
 * writer into one module, built once on first call.
 */
#include "bindings/net/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable binaryReader();
ClassTable binaryWriter();
ClassTable gameSession();
ClassTable octets();
ClassTable octetsStream();

const Module& netModule() {
    static const Module module{
        .classes{
            binaryReader(),
            binaryWriter(),
            gameSession(),
            octets(),
            octetsStream(),
        },
    };
    return module;
}

} // namespace Bindings
