#pragma once

#include "util/object/Ref.h"

// Keeps an object in memory until the end of the frame. What dies, or leaves the bridge's object map, during
// a call goes through here: so neither the frame loop nor the bridge has to count references around their
// calls.
void releaseLater(Ref<Object> object);

// Lets go of all of them. The frame loop calls it last in each frame, on the main thread: so nothing that the
// engine or Lua knows is freed on another one.
void releaseNow();
