#pragma once

// The plain value types of the engine. All start with every member 0, quaternions and matrices too: ask those
// for their identity().
#include "engine/math/Color.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
