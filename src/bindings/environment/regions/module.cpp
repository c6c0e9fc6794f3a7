/*
 * Gathers the region class tables into one module, built on first use and returned by reference
 * after that.
 */
#include "bindings/environment/regions/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable dynamicRegionEffect();
ClassTable regionEffect();

const Module& environmentRegionsModule() {
    static const Module module{
        .classes{
            dynamicRegionEffect(),
            regionEffect(),
        },
    };
    return module;
}

} // namespace Bindings
