#pragma once

// The plain value types of the engine. All start with every member 0, quaternions and matrices too: ask those
// for their identity().
#include "util/math/Color.h"
#include "util/math/Matrix4x4.h"
#include "util/math/Quaternion.h"
#include "util/math/Rect.h"
#include "util/math/Scalar.h"
#include "util/math/Vector.h"
