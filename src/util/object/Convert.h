#pragma once

#include "util/object/Box.h"

// The value as one of another simple type: truth values, numbers and texts turn into each other. A number
// becomes the nearest integer, a half the even one. Throws when the type can't hold the value, and for all
// that isn't simple.
Ref<Object> convertTo(const TypeInfo& type, Object& value);

// The value as a parameter or an element of that type takes it from a script, whose numbers are all double:
// they are converted, null is zero where there is no null, and all else must fit as it is.
Ref<Object> fitInto(const TypeInfo& type, Ref<Object> value);
