/*
 * Defines the type descriptor of HUDTextItem, with Object as its base.
 */
#include "ui/hud/HUDTextItem.h"

constinit TypeInfo HUDTextItem::Type{describe<HUDTextItem, Object>("HUDTextItem")};
