/*
 * Describes 4x4 matrices, frustum planes and planes to Lua. Small free functions adapt what the
 * C++ types offer to the shape a row needs, and the cell accessors are generated from an index
 * instead of being written out. Two notions of equality live side by side: the operators compare
 * approximately, while Equals and GetHashCode work on the exact floats.
 */
#include "bindings/util/math/Exact.h"
#include "host/lua/Class.h"
#include "util/math/Formatted.h"
#include "util/math/Frustum.h"

#include <fmt/format.h>

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// Inverse, Transpose and Determinant are listed twice: as static functions that take the matrix,
// through these wrappers, and as properties bound to the members directly.
Matrix4x4 inverseMatrix(const Matrix4x4& m) { return m.inverse(); }
Matrix4x4 Transpose(const Matrix4x4& m) { return m.transpose(); }
float Determinant(const Matrix4x4& m) { return m.determinant(); }
// Spreads the struct into the six-number Frustum, so both script forms build the matrix by the
// same code.
Matrix4x4 fromPlanes(const FrustumPlanes& p) {
    return Matrix4x4::Frustum(p.left, p.right, p.bottom, p.top, p.near, p.far);
}

template <class Factor> Factor multiply(const Matrix4x4& m, const Factor& factor) { return m * factor; }
bool areAlike(const Matrix4x4& a, const Matrix4x4& b) { return approximately(a, b); }
// Plain negation of areAlike, so __eq and op_Inequality cannot contradict each other for the same
// pair.
bool areUnlike(const Matrix4x4& a, const Matrix4x4& b) { return !approximately(a, b); }
bool isIdentity(const Matrix4x4& m) { return approximately(m, Matrix4x4::identity()); }

void SetTRS(Matrix4x4& m, Vector3 position, Quaternion rotation, Vector3 scale) {
    m = Matrix4x4::TRS(position, rotation, scale);
}

template <int I> float cell(const Matrix4x4& m) { return m(I / 4, I % 4); }
template <int I> void setCell(Matrix4x4& m, float value) { m(I / 4, I % 4) = value; }

// The fold over the comma runs left to right, so the rows are added in the order m00, m01, up to
// m33 for I = 15. Getter, setter and name all use the same division and remainder and must change
// together.
template <int... I> Class<Matrix4x4> withCells(std::integer_sequence<int, I...>) { // m00 to m33
    Class<Matrix4x4> table;
    (table.property<&cell<I>, &setCell<I>>(fmt::format("m{}{}", I / 4, I % 4)), ...);
    return table;
}

} // namespace

// __mul holds one function, here matrix times matrix, so the product with a Vector4 needs the
// separate name op_Multiply_2.
ClassTable matrix4x4() {
    return withCells(std::make_integer_sequence<int, 16>())
        .staticProperty<&Matrix4x4::zero>("zero")
        .staticProperty<&Matrix4x4::identity>("identity")
        .function<&inverseMatrix>("Inverse")
        .function<&Transpose>("Transpose")
        .function<&Determinant>("Determinant")
        .function<&Matrix4x4::TRS>("TRS")
        .function<&Matrix4x4::Orthographic>("Orthographic")
        .function<&Matrix4x4::Perspective>("Perspective")
        .function<&Matrix4x4::LookAt>("LookAt")
        .function<&Matrix4x4::Frustum>("Frustum")
        .function<&fromPlanes>("Frustum_2")
        .function<&Matrix4x4::Scale>("Scale")
        .function<&Matrix4x4::Translate>("Translate")
        .function<&Matrix4x4::Rotate>("Rotate")
        .metamethod<&multiply<Matrix4x4>>("__mul")
        .function<&multiply<Vector4>>("op_Multiply_2")
        .metamethod<&areAlike>("__eq")
        .function<&areUnlike>("op_Inequality")
        .property<&Matrix4x4::inverse>("inverse")
        .property<&Matrix4x4::transpose>("transpose")
        .property<&Matrix4x4::rotation>("rotation")
        .property<&Matrix4x4::lossyScale>("lossyScale")
        .property<&isIdentity>("isIdentity")
        .property<&Matrix4x4::determinant>("determinant")
        .property<&Matrix4x4::frustumPlanes>("frustumPlanes")
        .method<&Matrix4x4::IsValidTRS>("IsValidTRS")
        .method<&SetTRS>("SetTRS")
        .method<&hashOfFloats<Matrix4x4>>("GetHashCode")
        .method<&exactlyEquals<Matrix4x4>>("Equals")
        .method<&Matrix4x4::GetColumn>("GetColumn")
        .method<&Matrix4x4::GetRow>("GetRow")
        .method<&Matrix4x4::SetColumn>("SetColumn")
        .method<&Matrix4x4::SetRow>("SetRow")
        .method<&Matrix4x4::MultiplyPoint>("MultiplyPoint")
        .method<&Matrix4x4::MultiplyPoint3x4>("MultiplyPoint3x4")
        .method<&Matrix4x4::MultiplyVector>("MultiplyVector")
        .method<&Matrix4x4::TransformPlane>("TransformPlane")
        .method<&Matrix4x4::ToString>("ToString")
        .method<overload<std::string (*)(const Matrix4x4&, std::string_view)>(&formatted)>("ToString_2");
}

ClassTable frustumPlanes() {
    return Class<FrustumPlanes>()
        .reflectOnly()
        .field<&FrustumPlanes::left>("left")
        .field<&FrustumPlanes::right>("right")
        .field<&FrustumPlanes::bottom>("bottom")
        .field<&FrustumPlanes::top>("top")
        .field<&FrustumPlanes::near>("near")
        .field<&FrustumPlanes::far>("far");
}

ClassTable plane() {
    return Class<Plane>().reflectOnly().field<&Plane::normal>("normal").field<&Plane::distance>("distance");
}

} // namespace Bindings
