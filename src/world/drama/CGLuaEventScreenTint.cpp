/*
 * Writes the curve's value at the seconds since the start into the alpha of an image. The time
 * also runs without an image, and without a curve the first update ends it.
 */
#include "world/drama/CGLuaEventScreenTint.h"

using namespace OmbraEngine;

// clang-format off
constexpr EventKind screenTintKind{"CGLuaEventScreenTint", {
    {"color", Color{}, "tint"},
}};
// clang-format on

constinit TypeInfo CGLuaEventScreenTint::Type{
    describe<CGLuaEventScreenTint, CGLuaEvent>(screenTintKind.name)};

std::span<const Field> CGLuaEventScreenTint::fields() {
    static constexpr Field own[]{stored<&CGLuaEventScreenTint::mAlphaCurve>("mAlphaCurve")};
    static const std::vector<Field> all = fieldsOf(screenTintKind, own);
    return all;
}

CGLuaEventScreenTint::CGLuaEventScreenTint() : CGLuaEvent(screenTintKind) {}

void CGLuaEventScreenTint::Reset() {
    CGLuaEvent::Reset();
    SetSpriteImage(nullptr);
}

void CGLuaEventScreenTint::OnUpdate() {
    const float time = timeSinceStart(), alpha = mAlphaCurve ? mAlphaCurve->Evaluate(time) : 0;
    // A new image starts with a lastAlpha of -1, so an alpha of 0 is written too. After that the
    // color is set only when the alpha changes.
    if (UI::Image* image = m_tinting.image.get();
        image && std::exchange(m_tinting.lastAlpha, alpha) != alpha) {
        const Color color = image->color();
        image->setColor({color.r, color.g, color.b, alpha});
    }
    if (time >= (mAlphaCurve ? mAlphaCurve->endTime() : 0)) Finish();
}
