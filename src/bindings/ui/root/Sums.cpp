/*
 * Exposes the interface arithmetic, the colour codes in texts and a few string helpers to scripts,
 * as functions without a receiver. C++ overloads and template instances cannot share one script
 * name here, so the further ones carry a number, such as Spring_2. A script therefore picks the
 * variant by name and not by the types of its arguments.
 */
#include "engine/Transform.h"
#include "engine/rendering/Camera.h"
#include "host/lua/Class.h"
#include "ui/root/UIText.h"
#include "ui/root/UIUtil.h"

using namespace LuaInterface;

namespace Bindings {

// Fixes the width at compile time so that scripts pass just the value: ToHexadecimal24 runs
// hexadecimal<24>, which calls UIMath::hexadecimal(value, 24). Each width is a separate function
// and can have its own entry.
template <int Bits> static std::string hexadecimal(std::int32_t value) {
    return UIMath::hexadecimal(value, Bits);
}

ClassTable uiMath() {
    using M = UIMath;
    // The number after a name stands for a fixed type: SpringDamp works on Vector3 and
    // SpringDamp_2 on Vector2, while Spring_2 to Spring_5 take float, Vector2, Vector3 and
    // Quaternion in that order. Reordering these lines does no harm, but swapping the numbers
    // would hand existing scripts another type.
    return Class<M>()
        .function<&M::Interpolate>("Interpolate")
        .function<&M::ClampIndex>("ClampIndex")
        .function<&M::WrapIndex>("WrapIndex")
        .function<&M::WrapAngle>("WrapAngle")
        .function<&M::Fraction>("Fraction")
        .function<&M::FromHexadecimalDigit>("FromHexadecimalDigit")
        .function<&M::ToHexadecimalDigit>("ToHexadecimalDigit")
        .function<&hexadecimal<8>>("ToHexadecimal8")
        .function<&hexadecimal<24>>("ToHexadecimal24")
        .function<&hexadecimal<32>>("ToHexadecimal32")
        .function<&M::PackColor>("PackColor")
        .function<&M::UnpackColor>("UnpackColor")
        .function<&M::ToBinary>("ToBinary")
        .function<&M::UnpackUnsignedColor>("UnpackUnsignedColor")
        .function<&M::ToTextureCoordinates>("ToTextureCoordinates")
        .function<&M::ToPixels>("ToPixels")
        .function<&M::SnapToPixels>("SnapToPixels")
        .function<&M::snapCoordinates>("SnapToPixels_2")
        .function<&M::OffsetIntoArea>("OffsetIntoArea")
        .function<&M::SpringDamp<Vector3>>("SpringDamp")
        .function<&M::SpringDamp<Vector2>>("SpringDamp_2")
        .function<&M::Spring>("Spring")
        .function<&M::springTo<float>>("Spring_2")
        .function<&M::springTo<Vector2>>("Spring_3")
        .function<&M::springTo<Vector3>>("Spring_4")
        .function<&M::springTo<Quaternion>>("Spring_5")
        .function<&M::TurnTowards>("TurnTowards")
        .function<&M::DistanceToRect>("DistanceToRect")
        .function<&M::distanceOnScreen>("DistanceToRect_2")
        .function<&M::AdjustToPixelDensity>("AdjustToPixelDensity")
        .function<&M::WorldToUIPoint>("WorldToUIPoint")
        .function<&M::PlaceAtWorldPoint>("PlaceAtWorldPoint");
}

ClassTable uiText() {
    // ReadColor and ReadOpaqueColor are two names for one function, and so are WriteColor and
    // WriteOpaqueColor, so a change to either function shows under both names. WriteColor_2 runs
    // colored instead, and IsHexadecimalDigit is borrowed from UIMath.
    return Class<UIText>()
        .function<&UIText::ReadAlpha>("ReadAlpha")
        .function<&UIText::ReadOpaqueColor>("ReadColor")
        .function<&UIText::ReadOpaqueColor>("ReadOpaqueColor")
        .function<&UIText::ReadColorWithAlpha>("ReadColorWithAlpha")
        .function<&UIText::WriteOpaqueColor>("WriteColor")
        .function<&UIText::colored>("WriteColor_2")
        .function<&UIText::WriteAlpha>("WriteAlpha")
        .function<&UIText::WriteOpaqueColor>("WriteOpaqueColor")
        .function<&UIText::WriteColorWithAlpha>("WriteColorWithAlpha")
        .function<&UIMath::isHexadecimalDigit>("IsHexadecimalDigit");
}

ClassTable uiUtil() {
    return Class<UIUtil>()
        .reflectOnly()
        .function<&UIUtil::ConverString>("ConverString")
        .function<&UIUtil::StringToInt>("StringToInt");
}

} // namespace Bindings
