#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Material.h"
#include "engine/rendering/Camera.h"
#include "host/events/CustomOmbraEvent.h"
#include "ui/debug/ImGuiBridge.h"

// Runs a debug GUI on a canvas: it feeds it the input, lets listeners draw their widgets, and shows the
// windows as meshes below its node. Over each lies a transparent image that stops the touches.
class ImGuiAgent final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using ImGuiAgentRenderEvent =
        OmbraEngineEx::Events::NamedEvent<"ImGuiAgent+ImGuiAgentRenderEvent", ImGuiAgent*>;
    OmbraEngineEx::Events::OwnEvent<ImGuiAgentRenderEvent>
        onRender; // the only time at which widgets can draw

    Weak<OmbraEngine::Camera> worldCamera; // of its canvas; it rests without one

    // The GUI has at least the standard size, and the camera's shape.
    OmbraEngine::Vector2 standardSize{1136, 640};
    OmbraEngine::Vector2 viewportSize() const { return m_state.viewportSize; }

    int sortingOrder() const { return _sortingOrder; } // of what stops the touches, once it has been changed
    void setSortingOrder(int order);
    OmbraEngine::Shader* shader() const { return _shader ? _shader.get() : nullptr; } // none: "UI/ImGui"
    void setShader(OmbraEngine::Shader* shader);

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    bool needsRectangle() const override { return true; }

    OmbraEngine::SceneNode* addNode(std::string name, const OmbraEngine::SceneNode& parent) const;
    void createContext();
    bool fitViewport();
    OmbraEngine::Vector2 mousePosition() const;
    void feedInput() const;
    void showMeshes();

    int _sortingOrder = 0;
    Ref<OmbraEngine::Shader> _shader;
    // In a clone these lead to the copies, which it replaces when it wakes.
    Weak<OmbraEngine::SceneNode> _root, _eventMaskRoot;

    struct Shown {
        Weak<OmbraEngine::SceneNode> child, eventMask;
    };
    struct State {
        std::shared_ptr<OrvelMobile::GuiContext> context;
        Ref<OmbraEngine::Texture2D> texture; // of the font
        Ref<OmbraEngine::Material> material;
        ImGuiBridge::ImDrawData::Meshes meshes, meshPool;
        std::vector<Shown> shown; // for each mesh that there ever was
        OmbraEngine::Vector2 viewportSize;
        bool isStretched = false;
    };
    NotCopied<State> m_state;
};
