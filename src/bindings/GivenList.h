#pragma once

#include "util/object/OwnRef.h"

#include <optional>
#include <vector>

// A list that may be missing, as a property: reading it is an error until it has been set.
//
//     using Names = GivenList<&Lamp::names>;
//     .property<&Names::get, &Names::set>("names")
namespace Bindings {

// Scripts share the records of a list with its owner, where a copy of an OwnRef would be a new record.
template <class Item> struct SharedItem { using type = Item; };
template <class T> struct SharedItem<OwnRef<T>> { using type = Ref<T>; };

template <auto Field> struct GivenList;
template <class T, class Item, std::optional<std::vector<Item>> T::*Field> struct GivenList<Field> {
    using List = std::vector<typename SharedItem<Item>::type>;
    static List get(const T& owner) {
        if (!(owner.*Field)) throw NullReferenceException();
        return List((owner.*Field)->begin(), (owner.*Field)->end());
    }
    static void set(T& owner, List list) { (owner.*Field).emplace(list.begin(), list.end()); }
};

} // namespace Bindings
