/*
 * Keeps a row of clones of Template below its own node, as many as m_itemCount says. The first
 * Resize hides the children that are already there and remembers their number in
 * m_resizeHiddenItems; children from that index on are the items. Later ones add clones where too
 * few exist, show the first ones and put the rest away. Scripts may run in between and destroy
 * nodes or the cloner itself, so the steps keep testing for that.
 */
#include "host/scene/SceneNodeCloner.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "util/object/Field.h"

#include <fmt/format.h>

#include <algorithm>

using OmbraEngine::Log;
using OmbraEngine::SceneNode;

constinit TypeInfo SceneNodeCloner::Type{describe<SceneNodeCloner, ScriptBehaviour>("SceneNodeCloner")};

std::span<const Field> SceneNodeCloner::fields() {
    static constexpr Field all[]{
        stored<&SceneNodeCloner::m_itemCount>("m_itemCount"),
        stored<&SceneNodeCloner::IsDestroyDisappearedItems>("m_isDestroyDisappearedItems"),
        stored<&SceneNodeCloner::Template>("Template"),
    };
    return all;
}

// Only the upper bound is tested. A negative count passes, and Resize takes it as 0.
static void checkCount(int count) {
    if (count > SceneNodeCloner::mostItems)
        throw ArgumentOutOfRangeException(
            "ItemCount", fmt::format("{} is more than {}", count, SceneNodeCloner::mostItems));
}

void SceneNodeCloner::setItemCount(int count) {
    checkCount(count);
    // The same count again does nothing, unless the children were not yet set up, which a negative
    // m_resizeHiddenItems marks.
    if (std::exchange(m_itemCount, count) != count || m_resizeHiddenItems < 0) Resize();
}

SceneNode* SceneNodeCloner::GetItem(int index) const {
    if (index < 0) throw ArgumentOutOfRangeException("index", fmt::format("{} is below 0", index));
    // With three items, index 3 logs "max: 2, got: 3" and gives null, while a negative index
    // throws.
    if (index < std::ssize(m_Children)) return m_Children[std::size_t(index)].get();
    Log::error(fmt::format("Item index too large, max: {}, got: {}", std::ssize(m_Children) - 1, index));
    return nullptr;
}

// Whatever is switched here may reach a script, and that may destroy anything.
void SceneNodeCloner::Resize() {
    // m_itemCount can also be reached through fields(), past setItemCount, so it is checked again,
    // before anything is changed.
    checkCount(m_itemCount);
    if (Template) refuseTemplateCircle(*this, *Template.get());
    m_Children.clear();
    if (m_resizeHiddenItems < 0) beginAnew();
    if (destroyed()) return;
    if (!Template)
        return Log::error(
            fmt::format("SceneNodeCloner '{}' can not resize with no Template", name().value_or("")));

    const std::size_t wanted = std::size_t(std::max(m_itemCount, 0));
    // Comes before the cloning, so that clones are made from an inactive node and get switched on
    // only once they are named and listed.
    Template->SetActive(false);
    addItems(wanted);
    const std::vector<SceneNode*> all = items();
    const std::span shown = std::span(all).first(std::min(wanted, all.size()));
    // Filled before the items are switched on, so that a script woken by that can already get them
    // from GetItem.
    m_Children.assign(shown.begin(), shown.end());
    for (SceneNode* item : shown) {
        if (!item->destroyed()) item->SetActive(true);
        if (!item->destroyed() && ItemVisibleToggler) ItemVisibleToggler(*item, true);
    }
    // Goes from the last one back: with five items and two wanted, indices 4, 3 and 2 are put
    // away. `all` is a copy, so taking one out of the tree doesn't shift the others.
    for (std::size_t i = all.size(); i > wanted; --i)
        if (!all[i - 1]->destroyed()) putAway(*all[i - 1]);
}

// Hides all children that are no items. A part of an effect does so in each play, and destroys the items of
// the last one, but for those that a script has taken out.
void SceneNodeCloner::beginAnew() {
    std::vector<Weak<SceneNode>> made;
    // Emptied before the destroying starts, so that the loop runs over its own list even if a
    // script gets at m_made.
    made.swap(m_made);
    for (const Weak<SceneNode>& item : made)
        if (item && !destroyed() && item->parent() == sceneNode()) DestroyImmediate(item.get());
    if (destroyed()) return;
    // A copy, because SetActive may lead to a change of the real list during the loop.
    const std::vector<Ref<SceneNode>> children = transform()->children();
    m_resizeHiddenItems = int(children.size());
    for (const Ref<SceneNode>& child : children) {
        if (child->destroyed()) continue;
        if (Template != child.get()) child->setName("_hidden");
        child->SetActive(false);
    }
}

std::vector<SceneNode*> SceneNodeCloner::items() const {
    std::vector<SceneNode*> found;
    if (destroyed()) return found;
    const std::vector<Ref<SceneNode>>& children = transform()->children();
    // Before beginAnew the -1 turns into a huge index, and the result is empty. A child that
    // something else has appended later counts as an item too.
    for (auto i = std::size_t(m_resizeHiddenItems); i < children.size(); ++i)
        found.push_back(children[i].get());
    return found;
}

void SceneNodeCloner::addItems(std::size_t wanted) {
    std::erase_if(m_made, [](const Weak<SceneNode>& item) { return !item; });
    // Continues after the present items: with three there and five wanted, it makes "item_4" and
    // "item_5".
    for (std::size_t number = items().size() + 1; number <= wanted && Template && !destroyed(); ++number) {
        auto* item = static_cast<SceneNode*>(Instantiate(Template.get(), transform(), false));
        item->setName(fmt::format("item_{}", number));
        m_made.emplace_back(item);
    }
}

void SceneNodeCloner::putAway(SceneNode& item) {
    // With a toggler and no destroying, hiding is left to the toggler alone. Items not destroyed
    // stay children and are used again: going from 5 to 2 to 4 makes no new clone.
    if (!IsDestroyDisappearedItems && ItemVisibleToggler) return ItemVisibleToggler(item, false);
    item.SetActive(false);
    if (!IsDestroyDisappearedItems || item.destroyed()) return;
    item.transform()->setParent(nullptr); // or it would count until the end of the frame
    Destroy(&item);
}
