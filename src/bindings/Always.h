#pragma once

namespace Bindings {

// A getter whose answer never changes: always<false, Sprite> of an object, always<false> of a class.
template <auto Value, class... Receiver> auto always(const Receiver&...) { return Value; }

} // namespace Bindings
