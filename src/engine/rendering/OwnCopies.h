#pragma once

#include "engine/EngineObject.h"

#include <algorithm>

namespace OmbraEngine {

// Knows which assets a component has cloned for itself, and so may change without changing others. The
// component's clone shares them, and doesn't own them.
template <class Asset> class OwnCopies {
public:
    // What is in the slot, which is first replaced by a clone unless it is one of these. Null stays null.
    Asset* claim(Ref<Asset>& slot) {
        if (!slot) return nullptr;
        if (std::ranges::find(m_own, slot.get(), &Weak<Asset>::get) == m_own.end()) {
            slot = make<Asset>(*slot);
            std::erase_if(m_own, [](const Weak<Asset>& asset) { return !asset; });
            m_own.emplace_back(slot);
        }
        return slot.get();
    }

private:
    NotCopied<std::vector<Weak<Asset>>> m_own;
};

} // namespace OmbraEngine
