#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraAssist {
class UIAnimator;
}
namespace OmbraEngine::UI {
class Text;
}

// The window of a message box of the update.
class UIPanelUpdateMessageBox final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    Weak<OmbraEngine::SceneNode> Btn_OK, Btn_Cancel, Btn_Yes, Btn_No;
    Weak<OmbraEngine::UI::Text> Txt_Message;
    Weak<OmbraAssist::UIAnimator> Ani_OpenClose;

    void Close(); // it takes no more clicks, and is destroyed a second later
    bool IsClosed() const { return m_isClosed; }

    void Awake() override;
    void Start() override;

private:
    OmbraEngine::Routine destroyAfterClosing();

    bool m_isClosed = false;
};
