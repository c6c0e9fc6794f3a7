#pragma once

namespace Bindings {

// A getter whose answer never changes, since nothing here has root motion or a humanoid's body.
template <class T, auto value> auto always(const T&) { return value; }

} // namespace Bindings
