#pragma once

#include "engine/RectTransform.h"
#include "engine/UIListener.h"

namespace OmbraEngine {

class Camera;
class Material;

enum class RenderMode { ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace };

// What the graphics below it are shown on. The outermost one is the root. Unless that stands in the world, it
// takes its rectangle from the screen, at one world unit a pixel and with its lower left corner at the
// origin, or from its camera's view. Nothing below a disabled canvas is shown.
class Canvas final : public Behaviour, public UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static Canvas* of(const SceneNode& node); // the nearest on or above it that is active and enabled
    static void ForceUpdateCanvases();        // plays the canvas pass at once
    static Material* GetDefaultCanvasMaterial();

    bool isRootCanvas() const { return !outer(); }
    Canvas* rootCanvas() const;

    // Of these a nested canvas answers with its root's.
    RenderMode renderMode() const { return rootCanvas()->m_renderMode; }
    void setRenderMode(RenderMode mode);
    Camera* worldCamera() const;
    void setWorldCamera(Camera* camera);
    bool isOverlay() const; // also when it should have a camera, and has none
    float scaleFactor() const { return rootCanvas()->m_scaleFactor; } // pixels for each of its units
    void setScaleFactor(float factor);
    float planeDistance() const { return rootCanvas()->m_planeDistance; }
    void setPlaneDistance(float distance);
    float referencePixelsPerUnit() const { return rootCanvas()->m_referencePixelsPerUnit; }
    void setReferencePixelsPerUnit(float pixels);
    int targetDisplay() const { return rootCanvas()->m_targetDisplay; }
    void setTargetDisplay(int display) { m_targetDisplay = display; }
    Rect pixelRect() const;

    // Of these with those of the canvas above, unless it overrides them.
    bool overridePixelPerfect = false;
    bool pixelPerfect() const;
    void setPixelPerfect(bool isPerfect) { m_pixelPerfect = isPerfect; }
    bool overrideSorting() const { return m_overrideSorting; }
    void setOverrideSorting(bool overrides);
    int sortingOrder() const { return sortingCanvas().m_sortingOrder; }
    void setSortingOrder(int order);
    int sortingLayerID() const { return sortingCanvas().m_sortingLayer; }
    void setSortingLayerID(int id);
    std::string sortingLayerName() const;
    void setSortingLayerName(std::string_view name);
    int cachedSortingLayerValue() const;
    int renderOrder() const { return sortingCanvas().m_state.renderOrder; } // as of the last pass, from 0

    int sortingGridNormalizedSize = 0;
    float normalizedSortingGridSize = 0;
    int additionalShaderChannels = 0;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    friend class CanvasRenderer;
    friend class CanvasUpdateRegistry;

    bool needsRectangle() const override { return true; }
    void onBeforeParentChanged() override { renumber(); }
    void onParentChanged() override { findPlace(); }
    void onCanvasChanged() override { findPlace(); }
    void onOrderChanged() override { m_state.isNumbered = false; }

    static Canvas* on(const SceneNode& node);
    static Canvas* nearest(const SceneNode* node); // on or above it, enabled or not
    Canvas* outer() const;
    const Canvas& sortingCanvas() const;
    void findPlace(); // as a root, or nested
    void renumber() const { rootCanvas()->m_state.isNumbered = false; }
    bool numberDepths(); // false when they were right
    void number(const SceneNode& node, bool isShown, int& depth);

    // All of its transform that a root sets. What it had before comes back when it becomes nested, or goes
    // into the world: a window that stood alone for a moment keeps its size.
    struct Shape {
        Vector2 pivot, sizeDelta;
        Vector3 position;
        Quaternion rotation;
        Vector3 scale;
    };
    Shape shape() const;
    void setShape(const Shape& shape);
    Camera* viewCamera() const; // whose view it fills
    Shape shapeInWorld() const;
    Shape shapeOnScreen() const; // the same in its parent
    void takeRectangle();
    void giveRectangleBack();

    RenderMode m_renderMode = RenderMode::ScreenSpaceOverlay;
    Weak<Camera> m_worldCamera;
    float m_scaleFactor = 1, m_planeDistance = 100, m_referencePixelsPerUnit = 100;
    int m_targetDisplay = 0, m_sortingOrder = 0, m_sortingLayer = 0;
    bool m_pixelPerfect = false, m_overrideSorting = false;

    struct Borrowed {
        Shape own, taken;
    };
    std::optional<Borrowed> m_borrowed;

    struct State {
        bool isListedAsRoot = false, isNumbered = false;
        int renderOrder = 0;
    };
    NotCopied<State> m_state;
    NotCopied<std::vector<Weak<Canvas>>> m_sortingCanvases; // of a root: itself, and those that override it
};

} // namespace OmbraEngine
