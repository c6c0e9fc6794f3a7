/*
 * Adds only a type entry; the point's data comes from WDE::WPathPoint.
 */
#include "world/paths/CGPathPoint.h"

constinit TypeInfo CGPathPoint::Type{describe<CGPathPoint, WDE::WPathPoint>("CGPathPoint")};
