#pragma once

#include "ui/controls/ScrollRect.h"
#include "ui/root/ScrollElementCache.h"

#include <map>
#include <unordered_map>
#include <unordered_set>

namespace OmbraEngine::UI {
class ScrollLayoutElement;
}

// Makes a virtual list of the scroll view on its node: only the entries in sight have a view. It pools
// entries by their names and views by their templates, in inactive nodes below the viewport.
class ScrollRectController final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using SceneNode = OmbraEngine::SceneNode;
    using Entry = OmbraEngine::UI::ScrollLayoutElement;

    void Init();       // once; also when it is enabled, and with a new pool
    void SetDestroy(); // takes that back, forgets all entries and destroys the pools

    // The template is the entry of that name on or below this node. Without one, these do nothing.
    SceneNode* RequestScrollElement(std::optional<std::string> name); // the caller gives it its place
    void CacheScrollElement(SceneNode* node, std::optional<std::string> name);

    void RegisterScrollElement(Entry& entry);
    void UnresigterScrollElement(const Entry& entry);

    SceneNode* RequestViewInstance(SceneNode* viewTemplate); // null without a template
    void CacheViewInstance(SceneNode& instance, SceneNode* viewTemplate);

    void UpdateScrollElementVisibility();                        // also after each scroll
    void SetScrollElementVisibility(Entry& entry, bool isShown); // tells it only of a change
    void ScrollToBottom();

    void OnEnable() override { Init(); }
    void OnDestroy() override { SetDestroy(); }

private:
    template <class Key> using Pools = std::map<Key, Weak<ScrollElementCache>>;
    ScrollElementCache* entryPool(const std::optional<std::string>& name);
    ScrollElementCache& viewPool(SceneNode& viewTemplate);
    ScrollElementCache* createPool(Weak<SceneNode>& root, std::size_t number, SceneNode& original);

    Weak<SceneNode> m_scrollElementCacheRoot, m_viewInstanceCacheRoot;
    OmbraEngineEx::Events::Subscription m_scrolling;

    // Entries and templates go by their instance ids.
    struct State {
        Weak<OmbraEngine::UI::ScrollRect> scrollRect;
        bool isInited = false;
        std::uint64_t registrations = 0;
        std::map<std::uint64_t, Weak<Entry>> entries; // by the number of their registration
        std::unordered_map<std::int32_t, std::uint64_t> numbers;
        std::unordered_set<std::int32_t> shown;
        Pools<std::string> entryPools;
        Pools<std::int32_t> viewPools;
    };
    NotCopied<State> m_state;
};
