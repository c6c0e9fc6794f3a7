#pragma once

// Whose effect it is: a template may have key objects for one side only.
enum class FxPlayFlags { None = 0, EnemyEffect = 1 };
