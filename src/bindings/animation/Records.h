#pragma once

#include "util/object/OwnRef.h"

#include <functional>
#include <vector>

// A list of OwnRefs as a property. A copy of the list would have new records, which scripts would change in
// vain: they get the very ones. The list is a field, or has a getter and a setter.
//
//     .property<&records<A, Layer, &A::layers>, &setRecords<A, Layer, &A::setLayers>>("layers")
namespace Bindings {

template <class Owner, class T, auto Get> std::vector<Ref<T>> records(Owner& owner) {
    const std::vector<OwnRef<T>>& list = std::invoke(Get, owner);
    return {list.begin(), list.end()};
}

template <class Owner, class T, auto Set> void setRecords(Owner& owner, std::vector<Ref<T>> given) {
    std::vector<OwnRef<T>> list(given.begin(), given.end());
    if constexpr (std::is_member_function_pointer_v<decltype(Set)>)
        (owner.*Set)(std::move(list));
    else
        owner.*Set = std::move(list);
}

// The text of a record's name, which keeps its hash.
template <class Record> const std::string& nameOfRecord(Record& record) { return record.name.text(); }

} // namespace Bindings
