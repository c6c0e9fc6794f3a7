/*
 * Gathers the game class tables into one module that is built on the first call. A builder left
 * out of the list still compiles, but scripts then don't get its class.
 */
#include "bindings/game/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable idFilter();
ClassTable kzMall();
ClassTable kzMallCatalog();
ClassTable kzMallCatalogItem();
ClassTable kzMallItem();
ClassTable taskInterface();

const Module& gameModule() {
    static const Module module{
        .classes{
            idFilter(),
            kzMall(),
            kzMallCatalog(),
            kzMallCatalogItem(),
            kzMallItem(),
            taskInterface(),
        },
        .enums{},
        .storedOnly{},
    };
    return module;
}

} // namespace Bindings
