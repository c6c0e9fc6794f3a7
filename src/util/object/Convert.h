#pragma once

#include "util/object/Box.h"

// The value as one of another simple type: truth values, numbers and texts turn into each other. A number
// becomes the nearest integer, a half the even one. Throws when the type can't hold the value, and for all
// that isn't simple.
Ref<Object> convertTo(const TypeInfo& type, Object& value);
