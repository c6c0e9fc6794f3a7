#pragma once

#include "tests/support/GameFolder.h"
#include "tests/support/LuaTest.h"

// A whole game, its frames stepped by the test.
class GameTest : public ScriptTest, protected GameFolder {};
