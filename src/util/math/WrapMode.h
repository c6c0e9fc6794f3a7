#pragma once

namespace OmbraEngine {

// How a curve or a clip goes on beyond its ends.
enum class WrapMode { Default, Once, Clamp = Once, Loop, PingPong = 4, ClampForever = 8 };

} // namespace OmbraEngine
