/*
 * Publishes two fields of InteractiveGrassMove to Lua and lists three more grass types that get no
 * table, all in one module built on first use.
 */
#include "bindings/environment/grass/module.h"

#include "environment/grass/InteractiveGrass.h"
#include "environment/grass/InteractiveGrassMove.h"
#include "environment/grass/InteractiveGrassRuntimeCreator.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

// static keeps the name inside this file, where the module below is its only caller.
static ClassTable interactiveGrassMove() {
    return Class<InteractiveGrassMove>()
        .field<&InteractiveGrassMove::shakeAmount>("shakeAmount")
        .field<&InteractiveGrassMove::influencedSize>("influencedSize");
}

const Module& environmentGrassModule() {
    static const Module module{
        .classes{
            interactiveGrassMove(),
        },
        .enums{},
        .storedOnly{
            &InteractiveGrass::Type,
            &InteractiveGrassMoveBehaviour::Type,
            &InteractiveGrassRuntimeCreator::Type,
        },
    };
    return module;
}

} // namespace Bindings
