/*
 * Offers the tests that tell which kind of object an id belongs to; all are bound as functions, so
 * scripts need no ID_FILTER instance.
 */
#include "game/ID_FILTER.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable idFilter() {
    return Class<ID_FILTER>()
        .function<&ID_FILTER::ISPLAYERID>("ISPLAYERID")
        .function<&ID_FILTER::ISNPCID>("ISNPCID")
        .function<&ID_FILTER::ISMATTERID>("ISMATTERID")
        .function<&ID_FILTER::ISSUBOBJECTID>("ISSUBOBJECTID")
        .function<&ID_FILTER::ISDYNBLDID>("ISDYNBLDID")
        .function<&ID_FILTER::ISMODELPROXYRENDERMODEL>("ISMODELPROXYRENDERMODEL");
}

} // namespace Bindings
