/*
 * Holds only the type descriptor; the id tests are constexpr in the header.
 */
#include "game/ID_FILTER.h"

constinit TypeInfo ID_FILTER::Type{describe<ID_FILTER, Object>("ID_FILTER")};
