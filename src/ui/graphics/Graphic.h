#pragma once

#include "engine/RectTransform.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/CanvasUpdateRegistry.h"
#include "ui/UIBehaviour.h"
#include "ui/graphics/OmbraAction.h"

namespace OmbraEngine {
class Camera;
}

namespace OmbraEngine::UI {

class VertexHelper;

// The base of all that a canvas shows and a finger can hit. What has changed about it is marked dirty, and
// handed to its canvas renderer in the next canvas pass.
class Graphic : public EventSystems::UIBehaviour, public ICanvasElement {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Canvas* canvas() const;                 // the nearest that is active and enabled
    CanvasRenderer* canvasRenderer() const; // the node gets one if it has none
    int depth() const { return canvasRenderer()->absoluteDepth(); }

    virtual Color color() const { return m_color; }
    virtual void setColor(Color color) { setForVertices(m_color, color); }
    void ChangeColorHex(std::optional<std::string_view> code); // "#RRGGBBAA"; what is left out is FF
    void RestoreColor() { setColor(m_state.resortedColor); }   // to what it was before the last of those

    // These tint the canvas renderer, and leave the colour alone. Each ends the one before it.
    void CrossFadeColor(Color target, float duration, bool ignoreTimeScale, bool useAlpha,
                        bool useRGB = true);
    void CrossFadeAlpha(float alpha, float duration, bool ignoreTimeScale);

    static Material* defaultGraphicMaterial();
    virtual Material* defaultMaterial() const { return defaultGraphicMaterial(); }
    Material* material() const { return m_material ? m_material.get() : defaultMaterial(); }
    void setMaterial(Material* material);
    Material* materialForRendering() const; // after the modifiers of its node
    virtual Texture* mainTexture() const;

    bool raycastTarget = true;
    bool Raycast(Vector2 screenPoint, Camera* eventCamera) const; // no filter on or above its node objects

    virtual void SetNativeSize() {}
    Vector2 PixelAdjustPoint(Vector2 point) const; // on a canvas that is pixel perfect
    Rect GetPixelAdjustedRect() const;

    // These do nothing unless it is active and enabled.
    virtual void SetAllDirty();
    virtual void SetLayoutDirty();
    virtual void SetVerticesDirty();
    virtual void SetMaterialDirty();

    // Who hears of them. Null changes nothing.
    enum class Dirt { Layout, Vertices, Material };
    template <Dirt Kind> void RegisterDirtyCallback(OmbraAction* action) { addCallback(Kind, action); }
    template <Dirt Kind> void UnregisterDirtyCallback(OmbraAction* action) { removeCallback(Kind, action); }

    void Rebuild(CanvasUpdate stage) override;

    void OnEnable() override;
    void OnDisable() override;

protected:
    Graphic() = default;

    virtual void OnPopulateMesh(VertexHelper& mesh); // it comes empty; here, with one quad
    virtual void UpdateGeometry();
    virtual void UpdateMaterial();
    void queueIfDirty();
    Texture* textureOfMaterial() const; // else the one that all graphics share
    void resizeTo(Vector2 size);        // whatever its parent's: the anchors come together

    bool needsRectangle() const override { return true; }
    void onSizeChanged() override;
    void onBeforeParentChanged() override;
    void onParentChanged() override;
    void onCanvasChanged() override { enlist(canvas()); }
    void onAnimated() override { SetAllDirty(); }

    template <class V> void setForVertices(V& member, V value) {
        if (std::exchange(member, value) != value) SetVerticesDirty();
    }

    Ref<Material> m_material;

private:
    friend class GraphicRegistry;

    void enlist(const Canvas* canvas);
    const Canvas* pixelPerfectCanvas() const;
    void addCallback(Dirt kind, OmbraAction* action);
    void removeCallback(Dirt kind, OmbraAction* action);
    void tellCallbacks(Dirt kind);

    Color m_color = Color::white();

    struct State {
        Color resortedColor = Color::green();
        bool verticesDirty = false, materialDirty = false;
        mutable Weak<CanvasRenderer> renderer;
        RoutineId tween = 0;
        std::vector<std::pair<Dirt, Ref<OmbraAction>>> callbacks;
        const Canvas* listedFor = nullptr;
        std::size_t listedAt = 0;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine::UI
