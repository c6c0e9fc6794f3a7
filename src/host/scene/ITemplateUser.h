#pragma once

namespace OmbraEngine {
class Component;
class SceneNode;
} // namespace OmbraEngine

// A component that clones a template below its own node without being asked. If the clones bring it along
// again, there is no end to it.
class ITemplateUser {
public:
    virtual OmbraEngine::SceneNode* templateToClone() const = 0; // null without one
    // Of a user that is cloned together with its template: whether the clone uses the template's copy.
    virtual bool cloneUsesCopy() const = 0;

protected:
    ~ITemplateUser() = default;
};

// To be called before the user clones. An InvalidOperationException when it is a part of the template, or
// when the users within the template, of whatever class, lead back to it through their own templates.
void refuseTemplateCircle(const OmbraEngine::Component& user, OmbraEngine::SceneNode& itsTemplate);
