#pragma once

#include "ui/graphics/Image.h"
#include "util/math/AnimationCurve.h"
#include "util/object/OwnRef.h"
#include "world/drama/CGLuaEvent.h"

// Lets the alpha of the image that the scripts give it follow a curve, to the curve's last key.
class CGLuaEventScreenTint final : public CGLuaEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    OwnRef<OmbraEngine::AnimationCurve> mAlphaCurve; // over the seconds since its start; without one, 0

    CGLuaEventScreenTint();
    void SetSpriteImage(OmbraEngine::UI::Image* image) { m_tinting = Tinting{image}; }
    void Reset() override;

protected:
    void OnUpdate() override;

private:
    struct Tinting {
        Weak<OmbraEngine::UI::Image> image;
        float lastAlpha = -1;
    };
    NotCopied<Tinting> m_tinting;
};
