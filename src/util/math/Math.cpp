/*
 * Defines the runtime type descriptions of the math value types and the text form of most of them.
 * The descriptions are constinit, so they are constant data and ready before any dynamic
 * initializer runs, in whatever order the files start. The short types are written here as tuples
 * through fmt, while Bounds, Matrix4x4 and Ray go to formatted with an empty second argument.
 */
#include "util/math/Math.h"

#include "util/math/Bounds.h"
#include "util/math/Formatted.h"
#include "util/math/Frustum.h"
#include "util/math/Ray.h"
#include "util/object/Box.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo Vector2::Type{describeValue<Vector2>("OmbraEngine.Vector2")};
constinit TypeInfo Vector3::Type{describeValue<Vector3>("OmbraEngine.Vector3")};
constinit TypeInfo Vector4::Type{describeValue<Vector4>("OmbraEngine.Vector4")};
constinit TypeInfo Quaternion::Type{describeValue<Quaternion>("OmbraEngine.Quaternion")};
constinit TypeInfo Matrix4x4::Type{describeValue<Matrix4x4>("OmbraEngine.Matrix4x4")};
constinit TypeInfo Color::Type{describeValue<Color>("OmbraEngine.Color")};
constinit TypeInfo Color32::Type{describeValue<Color32>("OmbraEngine.Color32")};
constinit TypeInfo Rect::Type{describeValue<Rect>("OmbraEngine.Rect")};
constinit TypeInfo Bounds::Type{describeValue<Bounds>("OmbraEngine.Bounds")};
constinit TypeInfo Ray::Type{describeValue<Ray>("OmbraEngine.Ray")};
constinit TypeInfo Plane::Type{describeValue<Plane>("OmbraEngine.Plane")};
constinit TypeInfo FrustumPlanes::Type{describeValue<FrustumPlanes>("OmbraEngine.FrustumPlanes")};

// One decimal is for reading, not for storing: 0.04 and 0 both print as 0.0, so different vectors
// can give the same text.
std::string Vector2::ToString() const { return fmt::format("({:.1f}, {:.1f})", x, y); }
std::string Vector3::ToString() const { return fmt::format("({:.1f}, {:.1f}, {:.1f})", x, y, z); }
std::string Vector4::ToString() const { return fmt::format("({:.1f}, {:.1f}, {:.1f}, {:.1f})", x, y, z, w); }
std::string Quaternion::ToString() const { return Vector4{x, y, z, w}.ToString(); }
// Three decimals, because one step of an 8-bit channel is 1/255, about 0.004, and would vanish
// with one.
std::string Color::ToString() const { return fmt::format("({:.3f}, {:.3f}, {:.3f}, {:.3f})", r, g, b, a); }
std::string Color32::ToString() const { return fmt::format("({}, {}, {}, {})", r, g, b, a); }
std::string Rect::ToString() const { return Vector4{x, y, width, height}.ToString(); }
std::string Bounds::ToString() const { return formatted(*this, {}); }
std::string Matrix4x4::ToString() const { return formatted(*this, {}); }
std::string Ray::ToString() const { return formatted(*this, {}); }

} // namespace OmbraEngine
