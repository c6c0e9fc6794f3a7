#pragma once

#include "engine/SceneNode.h"

// Makes the windows of the update from built-in templates, puts them above all others, and destroys them.
class KZUpdateUIManager {
public:
    using SceneNode = OmbraEngine::SceneNode;

    static KZUpdateUIManager& Instance();
    static void DestroyInstance(); // with all of its dialogs
    static void ClearStaticState() { DestroyInstance(); }

    // Without that template they log an error, and give null. The second one makes a window that it doesn't
    // keep.
    SceneNode* CreateDialog(std::string_view path);
    static SceneNode* instantiate(std::string_view path, SceneNode* parent);
    static void InitDialog(SceneNode& dialog);

    void DestroyDialog(SceneNode* dialog);
    void DestroyDialog(OmbraEngine::Component& dialog) { DestroyDialog(dialog.sceneNode()); }

    // What a dialog says while the update waits for it, for a program that has nobody to answer.
    void setQuestion(const SceneNode* dialog, std::optional<std::string> question);
    std::optional<std::string> openQuestion() const; // the latest

private:
    struct Dialog {
        Weak<SceneNode> node;
        std::optional<std::string> question;
    };
    std::vector<Dialog> m_dialogSet;
};
