/*
 * Adds only a type entry; the path itself works as WDE::WPath does.
 */
#include "world/paths/CGPath.h"

constinit TypeInfo CGPath::Type{describe<CGPath, WDE::WPath>("CGPath")};
