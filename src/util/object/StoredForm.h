#pragma once

#include "util/object/TypeInfo.h"
#include "util/object/Weak.h"

#include <cstring>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

// One value in saved data. A field asks it for the form that its C++ type has; what isn't there in that form
// is an exception.
class StoredValue {
public:
    virtual std::string_view text() = 0;
    virtual std::vector<std::uint8_t> content() = 0;         // the bytes of a file
    virtual Object* reference(const TypeInfo& expected) = 0; // null: it leads to no such object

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
    template <class T> static void read(Ref<T>& value, StoredValue& from) {
        if (!from.isRecord()) {
            value = static_cast<T*>(from.reference(T::Type));
            return;
        }
        if (!value && T::Type.create) value = static_cast<T*>(T::Type.create().get());
        from.fill(*value);
    }
};

// ---- Records, lists, and the contents of files

template <class Record>
requires(requires { Record::fields(); } && !std::derived_from<Record, Object>) struct StoredForm<Record> {
    static void read(Record& record, StoredValue& from) { from.fill(&record, Record::fields()); }
};

template <class Item> struct StoredForm<std::vector<Item>> {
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

template <> struct StoredForm<std::vector<std::uint8_t>> {
    static void read(std::vector<std::uint8_t>& bytes, StoredValue& from) { bytes = from.content(); }
};
template <> struct StoredForm<std::shared_ptr<std::vector<std::uint8_t>>> {
    static void read(std::shared_ptr<std::vector<std::uint8_t>>& bytes, StoredValue& from) {
        bytes = std::make_shared<std::vector<std::uint8_t>>(from.content());
    }
};
