#pragma once

#include "util/math/Math.h"
#include "util/object/Field.h"

#include <variant>

// One field of a kind of event, which the scripts find in the event's table.
struct DataKey {
    // Its default says what it is. That of a reference, which begins as null, is the class it leads to.
    using Default =
        std::variant<bool, int, float, std::string_view, OmbraEngine::Vector3, OmbraEngine::Color, TypeInfo*>;

    const char* key = nullptr;
    Default initial = false;
    const char* storedName = nullptr;           // unless that is the key
    std::string_view (*wordFor)(int) = nullptr; // of an enumeration that the scripts get as a word
    bool onlyWhenSet = false;                   // a null reference leaves the key as it is
};

// What a kind of event is: its keys, in the order in which they are written, and what the host does for it.
// All else is up to the scripts.
struct EventKind {
    static constexpr std::size_t mostKeys = 8;

    enum class Ends {
        ByScript,
        OnTime,           // in the update in which its countdown runs out
        OnTimeIfPositive, // a countdown from 0 or less never does
        AfterTime         // one update later, and only while it has its table
    };

    std::string_view name;
    DataKey keys[mostKeys];
    Ends ends = Ends::ByScript;
    const char* timeKey = nullptr; // where its countdown begins
    bool preloads = false;
    bool releasesAtFinish = false; // the scripts hear DramaEvent_Release then, and again when it is released
    bool takesCamera = false, waitsForPlayer = false;

    constexpr std::span<const DataKey> usedKeys() const {
        std::size_t count = 0;
        while (count < mostKeys && keys[count].key) ++count;
        return {keys, count};
    }
};
