#pragma once

#include "util/object/Ref.h"

// A member of which a clone gets a copy, such as a curve or a record of settings: else changing the clone's
// would change its template's. Whoever is handed the object, or hands one in, shares it as with any Ref.
template <class T> struct OwnRef : Ref<T> {
    OwnRef(T* object = nullptr) : Ref<T>(object) {}
    OwnRef(Ref<T> object) : Ref<T>(std::move(object)) {}
    OwnRef(const OwnRef& other) : Ref<T>(other ? make<T>(*other) : nullptr) {}
    OwnRef(OwnRef&&) = default;
    OwnRef& operator=(const OwnRef& other) { return *this = OwnRef(other); }
    OwnRef& operator=(OwnRef&&) = default;
};
