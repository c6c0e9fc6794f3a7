#include "engine/SortingLayer.h"

#include "engine/Engine.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo SortingLayer::Type{describeValue<SortingLayer>("OmbraEngine.SortingLayer")};

namespace {

using Entry = SortingLayerTable::Entry;

template <class Key> const Entry* find(Key Entry::*field, const auto& key) {
    const std::vector<Entry>& layers = Engine::current().sortingLayers.layers;
    const auto found = std::ranges::find(layers, key, field);
    return found == layers.end() ? nullptr : &*found;
}

} // namespace

std::vector<SortingLayer> SortingLayer::layers() {
    std::vector<SortingLayer> all;
    for (const Entry& entry : Engine::current().sortingLayers.layers) all.push_back({entry.id});
    return all;
}

bool SortingLayer::IsValid(int id) { return find(&Entry::id, id); }

int SortingLayer::GetLayerValueFromID(int id) {
    const Entry *layer = find(&Entry::id, id), *standard = find(&Entry::id, 0);
    return layer && standard ? static_cast<int>(layer - standard) : 0;
}

int SortingLayer::NameToID(std::string_view name) {
    const Entry* layer = find(&Entry::name, name);
    return layer ? layer->id : 0;
}

std::string SortingLayer::IDToName(int id) {
    const Entry* layer = find(&Entry::id, id);
    return layer ? layer->name : "";
}

} // namespace OmbraEngine
