#pragma once

#include "util/object/Ref.h"

// A record that scripts see as an object, such as a group's margins. It is there from the start, and a clone
// of its owner gets a copy of it. It may be replaced by another's, or by null.
template <class Record> struct Copied : Ref<Record> {
    Copied() : Ref<Record>(make<Record>()) {}
    Copied(Record* record) : Ref<Record>(record) {}
    Copied(const Copied& other) : Ref<Record>(other ? make<Record>(*other) : nullptr) {}
    Copied(Copied&&) = default;
    Copied& operator=(const Copied& other) { return *this = Copied(other); }
    Copied& operator=(Copied&&) = default;
};
