/*
 * Describes bounds, rays and rectangle offsets to Lua. Most rows point straight at members; the
 * free functions stand in where an operator, a public field or an optional result does not fit a
 * row. For Bounds, __eq follows the C++ operator ==, while Equals and GetHashCode go by the exact
 * floats.
 */
#include "bindings/util/math/Exact.h"
#include "host/lua/Class.h"
#include "util/math/Bounds.h"
#include "util/math/Formatted.h"
#include "util/math/Ray.h"
#include "util/math/RectOffset.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

bool areEqual(const Bounds& a, const Bounds& b) { return a == b; }
bool areDifferent(const Bounds& a, const Bounds& b) { return a != b; }

// Splits the optional into a flag and a number. A miss gives false and 0, but a hit at distance 0
// also gives 0, so callers must go by the flag.
bool IntersectsRay(const Bounds& bounds, const Ray& ray, Out<float>& distance) {
    const std::optional<float> hit = bounds.distanceAlong(ray);
    distance.value = hit.value_or(0);
    return hit.has_value();
}

// Reads the field as a getter, so that it can share one property with Ray::setDirection; a plain
// field row would let scripts write direction without passing through that setter.
Vector3 direction(const Ray& ray) { return ray.direction; }

} // namespace

// Overloads get numbered names: Include takes a Vector3 and Include_2 another Bounds, Expand a
// single float and Expand_2 a Vector3.
ClassTable bounds() {
    return Class<Bounds>()
        .field<&Bounds::center>("center")
        .property<&Bounds::size, &Bounds::setSize>("size")
        .field<&Bounds::extents>("extents")
        .property<&Bounds::min, &Bounds::setMin>("min")
        .property<&Bounds::max, &Bounds::setMax>("max")
        .method<&Bounds::Contains>("Contains")
        .method<&Bounds::SquaredDistance>("SquaredDistance")
        .method<&Bounds::ClosestPoint>("ClosestPoint")
        .method<&Bounds::IntersectsRay>("IntersectsRay")
        .method<&IntersectsRay>("IntersectsRay_2")
        .method<&hashOfFloats<Bounds>>("GetHashCode")
        .method<&exactlyEquals<Bounds>>("Equals")
        .method<&Bounds::SetCorners>("SetCorners")
        .method<overload<void (Bounds::*)(Vector3)>(&Bounds::Include)>("Include")
        .method<overload<void (Bounds::*)(const Bounds&)>(&Bounds::Include)>("Include_2")
        .method<overload<void (Bounds::*)(float)>(&Bounds::Expand)>("Expand")
        .method<overload<void (Bounds::*)(Vector3)>(&Bounds::Expand)>("Expand_2")
        .method<&Bounds::Intersects>("Intersects")
        .method<&Bounds::ToString>("ToString")
        .method<overload<std::string (*)(const Bounds&, std::string_view)>(&formatted)>("ToString_2")
        .metamethod<&areEqual>("__eq")
        .function<&areDifferent>("op_Inequality");
}

ClassTable ray() {
    return Class<Ray>()
        .field<&Ray::origin>("origin")
        .property<&direction, &Ray::setDirection>("direction")
        .method<&Ray::GetPoint>("GetPoint")
        .method<&Ray::ToString>("ToString")
        .method<overload<std::string (*)(const Ray&, std::string_view)>(&formatted)>("ToString_2");
}

// horizontal and vertical have getters and no setters, unlike the four edges, which are plain
// fields.
ClassTable rectOffset() {
    return Class<RectOffset>()
        .field<&RectOffset::left>("left")
        .field<&RectOffset::right>("right")
        .field<&RectOffset::top>("top")
        .field<&RectOffset::bottom>("bottom")
        .property<&RectOffset::horizontal>("horizontal")
        .property<&RectOffset::vertical>("vertical")
        .method<&RectOffset::Enlarge>("Enlarge")
        .method<&RectOffset::Reduce>("Reduce")
        .method<&RectOffset::ToString>("ToString");
}

} // namespace Bindings
