#pragma once

#include "ui/PointerEventData.h"

namespace Bindings {

// A handler that doesn't look at its pointer record, so that scripts may pass nil for it:
//     .method<withoutRecord<&LongPress::OnPointerDown>>("OnPointerDown")
template <auto Handler> struct WithoutRecord;
template <class T, void (T::*Handler)(OmbraEngine::EventSystems::PointerEventData&)>
struct WithoutRecord<Handler> {
    using Record = OmbraEngine::EventSystems::PointerEventData;
    static void call(T& widget, Record* given) {
        const Ref<Record> record = given ? Ref(given) : make<Record>(nullptr);
        (widget.*Handler)(*record);
    }
};
template <auto Handler> constexpr auto withoutRecord = &WithoutRecord<Handler>::call;

} // namespace Bindings
