#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/rendering/Renderer.h"

namespace OmbraEngine {

// Draws one sprite.
class SpriteRenderer final : public Renderer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Bounds bounds() const override;

    Ref<Sprite> sprite;
    int drawMode = 0; // 0: in the sprite's own size; any other fills `size`
    Vector2 size = Vector2::one();
    float adaptiveModeThreshold = 0.5f;
    int tileMode = 0;
    Color color = Color::white();
    bool flipX = false, flipY = false; // about its pivot
    int maskInteraction = 0;

    void Awake() override; // without materials it takes the built-in one for sprites

protected:
    void letGo() override;
};

} // namespace OmbraEngine
