#pragma once

#include "util/object/Box.h"

#include <vector>

namespace OmbraEngine {

// Names one sorting layer by its id. Of two things drawn at the same place, the one on the higher layer is
// above.
struct SortingLayer {
    static TypeInfo Type;

    int id = 0;
    bool operator==(const SortingLayer&) const = default;

    std::string name() const { return IDToName(id); }
    int value() const { return GetLayerValueFromID(id); }

    static std::vector<SortingLayer> layers(); // the lowest first
    static bool IsValid(int id);

    // Of the layer "Default" the value is 0 and the id 0. So they are for what names no layer.
    static int GetLayerValueFromID(int id);
    static int GetLayerValueFromName(std::string_view name) { return GetLayerValueFromID(NameToID(name)); }
    static int NameToID(std::string_view name);
    static std::string IDToName(int id); // "" when there is none
};

// The layers as the project has them, the lowest first.
struct SortingLayerTable {
    struct Entry {
        int id;
        std::string name;
    };
    std::vector<Entry> layers{{0, "Default"}};
};

} // namespace OmbraEngine
