#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/lua/LuaRegistryRef.h"

class ScrollRectController;

namespace OmbraEngine::UI {

// An entry of a virtual list. While it is shown it holds a view from its controller's pool; otherwise the
// LayoutElement on its node keeps the room that the view had.
class ScrollLayoutElement final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool IsRectTransformOverlaps(const RectTransform& other) const; // those that only touch don't

    // Both are called while the view is in its place.
    void SetOnShowFunction(LuaInterface::LuaRegistryRef function) {
        m_callbacks.onShow = std::move(function);
    }
    void SetOnHideFunction(LuaInterface::LuaRegistryRef function) {
        m_callbacks.onHide = std::move(function);
    }

    void ShowLayoutElement(); // calls back even if it has its view already
    void HideLayoutElement();
    void SetVisible(bool isShown); // one of these, if the controller takes it for a change
    SceneNode* GetViewInstance() const { return m_viewObject.get(); }

    void OnEnable() override;

private:
    bool needsRectangle() const override { return true; }
    void sayFarewell() override;
    ScrollRectController& controller() const;
    void takeView(SceneNode& view);

    Weak<SceneNode> m_template, m_viewObject;
    Weak<ScrollRectController> m_scrollRectController;

    struct Callbacks {
        LuaInterface::LuaRegistryRef onShow, onHide;
        bool isHiding = false;
    };
    NotCopied<Callbacks> m_callbacks;
};

} // namespace OmbraEngine::UI
