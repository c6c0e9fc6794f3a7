#pragma once

namespace OmbraEngine {

enum class TextAlignment { Left, Center, Right }; // of the lines among each other

} // namespace OmbraEngine
