#pragma once

#include "util/object/TypeInfo.h"
#include "util/object/Weak.h"

#include <any>
#include <cstring>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

using ContentDecoder = std::any (*)(std::vector<std::uint8_t> file); // may run on any thread

// One value in saved data. A field asks it for the form that its C++ type has; what isn't there in that form
// is an exception.
class StoredValue {
public:
    virtual std::string_view text() = 0;
    virtual std::any content(ContentDecoder decode) = 0;                        // what it makes of a file
    virtual Object* reference(const TypeInfo& expected, bool owns = false) = 0; // null: no such object

    virtual bool isRecord() = 0;
    virtual void fill(Object& record) = 0;
    virtual void fill(void* record, std::span<const Field> fields) = 0;
    virtual void eachItem(const std::function<void(StoredValue& item)>& visit) = 0;

    // Its text as so many numbers, with blanks between them.
    void numbers(std::span<float> to);
    double number();
    std::int64_t integer(std::int64_t min, std::int64_t max);

protected:
    ~StoredValue() = default;
};

// How each C++ type is read from it. One that is nothing but floats also names them.
template <class V> struct StoredForm;

// What can be told of a form without an object, so that contents are found, read and decoded beforehand. A
// list has the shape of its items.
struct StoredShape {
    ContentDecoder decode = nullptr;                        // of a content
    const Field* (*field)(std::string_view name) = nullptr; // of a record
};
template <class V> constexpr StoredShape shapeOf() {
    if constexpr (requires { StoredForm<V>::shape; }) return StoredForm<V>::shape;
    return {};
}

const Field* findField(std::span<const Field> fields, std::string_view name); // null when there is none

// ---- Plain values. A truth value is 0 or 1, an enumeration its number.

template <std::integral V> struct StoredForm<V> {
    static void read(V& value, StoredValue& from) {
        using Limits = std::numeric_limits<std::conditional_t<sizeof(V) == 8, std::int64_t, V>>;
        value = static_cast<V>(from.integer(Limits::min(), Limits::max()));
    }
};
template <class E>
requires std::is_enum_v<E>
struct StoredForm<E> {
    static void read(E& value, StoredValue& from) {
        value = static_cast<E>(from.integer(INT32_MIN, INT32_MAX));
    }
};
template <> struct StoredForm<float> {
    static constexpr std::string_view floats[]{""};
    static void read(float& value, StoredValue& from) { from.numbers({&value, 1}); }
};
template <> struct StoredForm<double> {
    static void read(double& value, StoredValue& from) { value = from.number(); }
};
template <> struct StoredForm<std::string> {
    static void read(std::string& value, StoredValue& from) { value = from.text(); }
};
template <class V> struct StoredForm<std::optional<V>> {
    static constexpr StoredShape shape = shapeOf<V>();
    static void read(std::optional<V>& value, StoredValue& from) {
        V given{};
        StoredForm<V>::read(given, from);
        value = std::move(given);
    }
};

// ---- References. A Ref owns an asset; a Weak leads to a node or a component, and is what a clone remaps.

template <std::derived_from<Object> T> struct StoredForm<T*> {
    static void read(T*& value, StoredValue& from) { value = static_cast<T*>(from.reference(T::Type)); }
};
template <class T> struct StoredForm<Weak<T>> {
    static void read(Weak<T>& value, StoredValue& from) { value = static_cast<T*>(from.reference(T::Type)); }
};

// What a Ref owns may also stand in its place, as a record: an event with its listeners, a curve.
template <class Holder>
requires std::derived_from<Holder, Ref<std::remove_pointer_t<decltype(std::declval<Holder>().get())>>>
struct StoredForm<Holder> {
    using T = std::remove_pointer_t<decltype(std::declval<Holder>().get())>;
    static const Field* field(std::string_view name) { return T::Type.field(name); }
    static constexpr StoredShape shape{.field = field};

    static void read(Ref<T>& value, StoredValue& from) {
        if (!from.isRecord()) {
            value = static_cast<T*>(from.reference(T::Type, true));
            return;
        }
        if (!value && T::Type.create) value = static_cast<T*>(T::Type.create().get());
        from.fill(*value);
    }
};

// ---- Records, lists, and the contents of files

template <class Record>
requires(requires { Record::fields(); } && !std::derived_from<Record, Object>) struct StoredForm<Record> {
    static const Field* field(std::string_view name) { return findField(Record::fields(), name); }
    static constexpr StoredShape shape{.field = field};
    static void read(Record& record, StoredValue& from) { from.fill(&record, Record::fields()); }
};

template <class Item> struct StoredForm<std::vector<Item>> {
    static constexpr StoredShape shape = shapeOf<Item>();
    static void read(std::vector<Item>& list, StoredValue& from) {
        std::vector<Item> items;
        from.eachItem([&](StoredValue& stored) {
            Item item{};
            StoredForm<Item>::read(item, stored);
            items.push_back(std::move(item));
        });
        list = std::move(items);
    }
};

// The form of a V that is made from the bytes of a file: `make` takes them, on any thread.
template <class V, auto make> struct StoredContent {
    static std::any decode(std::vector<std::uint8_t> file) { return V(make(std::move(file))); }
    static constexpr StoredShape shape{.decode = decode};
    static void read(V& value, StoredValue& from) { value = std::any_cast<V>(from.content(decode)); }
};

namespace Storing {
using Bytes = std::vector<std::uint8_t>;
inline Bytes own(Bytes file) { return file; }
inline std::shared_ptr<Bytes> share(Bytes file) { return std::make_shared<Bytes>(std::move(file)); }
} // namespace Storing

template <> struct StoredForm<Storing::Bytes> : StoredContent<Storing::Bytes, Storing::own> {};
template <>
struct StoredForm<std::shared_ptr<Storing::Bytes>>
    : StoredContent<std::shared_ptr<Storing::Bytes>, Storing::share> {};
