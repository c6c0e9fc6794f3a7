#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/scene/ITemplateUser.h"

// Keeps a number of clones of a template below its node: the items. The children that were there before the
// first resize are hidden then, and are no items.
class SceneNodeCloner final : public OmbraEngine::ScriptBehaviour, public ITemplateUser {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using SceneNode = OmbraEngine::SceneNode;
    static constexpr int mostItems = 100'000;
    static inline bool DefaultIsDestroyDisappearedItems = false;

    Weak<SceneNode> Template;
    bool IsDestroyDisappearedItems = DefaultIsDestroyDisappearedItems; // else they are hidden, and used again
    void (*ItemVisibleToggler)(SceneNode& item, bool isVisible) = nullptr; // hides in place of deactivating

    int ItemCount() const { return m_itemCount; }
    void setItemCount(int count); // resizes, unless that is done
    void Resize();
    SceneNode* GetItem(int index) const; // past the last one shown: null, and an error in the log

    void Start() override { Resize(); }
    SceneNode* templateToClone() const override { return Template.get(); }
    bool cloneUsesCopy() const override { return true; }

private:
    void beginAnew();
    std::vector<SceneNode*> items() const; // shown or not
    void addItems(std::size_t wanted);
    void putAway(SceneNode& item);

    int m_itemCount = 0;
    int m_resizeHiddenItems = -1; // until the first resize
    std::vector<Weak<SceneNode>> m_Children;
    NotCopied<std::vector<Weak<SceneNode>>> m_made; // the items, also those that are put away
};
