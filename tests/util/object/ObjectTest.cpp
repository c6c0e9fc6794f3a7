/*
 * Exercises reference counting, weak references, type descriptions, messages, cloning and boxes
 * with a few small classes. A counter of living fruits shows when objects are freed, so each test
 * has to let go of all of its fruits before the next one counts. Type objects are described once
 * and then used to create, cast, copy and call without knowing the C++ class. An object may also
 * be destroyed while still referenced: it then equals null but keeps its memory.
 */
#include "util/object/Box.h"
#include "util/object/Message.h"
#include "util/object/ReleaseLater.h"
#include "util/object/Weak.h"

#include <gtest/gtest.h>

namespace {

// Constructors raise it and the destructor lowers it, so a constructor that forgot to would spoil
// every later count.
int alive = 0;

struct Fruit : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    Fruit() { ++alive; }
    // A copy is one more living fruit and has to be counted; assignment creates none and can stay
    // defaulted.
    Fruit(const Fruit& other) : Object(other), weight(other.weight), neighbour(other.neighbour) { ++alive; }
    Fruit& operator=(const Fruit&) = default;
    ~Fruit() override { --alive; }
    void destroy() { markDestroyed(); }

    int weight = 0;
    std::string fed;

    void Ripen() { ++weight; }
    // Takes a number, a text, an object and a bool, so that one call tests how each kind of
    // argument is unpacked from its box.
    void Feed(int grams, std::string_view what, Fruit* from, bool twice) {
        weight += grams * (twice ? 2 : 1);
        fed = std::string(what) + (from ? " from a fruit" : "");
    }
    Weak<Fruit> neighbour;
};

// Not derived from Object, so reaching it from an Object needs the type descriptions.
struct Peelable {
    static TypeInfo Type;
    virtual ~Peelable() = default;
    virtual int layers() const = 0;
};

struct Orange : Fruit, Peelable {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    int layers() const override { return 2; }
};

// Both are registered under the same name on purpose; the types of the arguments decide between
// them.
constexpr Message fruitMessages[]{message<&Fruit::Ripen>("Ripen"), message<&Fruit::Feed>("Ripen")};
constinit TypeInfo Fruit::Type{describe<Fruit, Object>("Garden.Fruit", fruitMessages)};
constinit TypeInfo Peelable::Type{describeInterface<Peelable>("Garden.Peelable")};
constinit TypeInfo Orange::Type{describe<Orange, Fruit, Peelable>("Garden.Orange")};

TEST(Object, IsFreedWithItsLastReferenceAndWeakReadsNull) {
    Weak<Fruit> observer;
    {
        Ref<Fruit> fruit = make<Orange>();
        observer = fruit;
        EXPECT_EQ(observer.get(), fruit.get());
        EXPECT_EQ(alive, 1);
    }
    EXPECT_EQ(alive, 0);
    EXPECT_FALSE(observer);
    // An empty reference throws on access, where a raw pointer would be undefined behaviour.
    EXPECT_THROW(observer->weight, NullReferenceException);
    EXPECT_THROW(Ref<Fruit>()->weight, NullReferenceException);
}

struct Seed : Object {
    // Points at its own object from the start, so the destructor can try to read it while the
    // object is going away.
    Weak<Seed> itself = this;
    bool* readable;
    explicit Seed(bool* r) : readable(r) {}
    ~Seed() override { *readable = bool(itself); }
};

TEST(Object, WhatIsBeingFreedCannotBeHeldAgain) {
    bool readable = true;
    // The temporary is the only reference and ends with this statement, which runs the destructor
    // before the check.
    make<Seed>(&readable);
    EXPECT_FALSE(readable);
}

TEST(Object, ADestroyedShellEqualsNullButStaysReadable) {
    Ref<Fruit> fruit = make<Fruit>();
    Weak<Fruit> observer = fruit;
    fruit->destroy();
    // The reference still owns the object, although it compares equal to null.
    EXPECT_TRUE(fruit == nullptr);
    EXPECT_FALSE(observer);
    EXPECT_EQ(fruit->weight, 0);
    // A weak reference made only after the destruction is empty as well.
    EXPECT_FALSE(Weak<Fruit>(fruit));
}

TEST(Object, AMessageTellsItsParametersAndTakesThemAll) {
    const Ref<Fruit> fruit = make<Orange>();
    const int before = fruit->weight;
    // A double is passed where an int is declared; the call converts it.
    const Ref<Object> grams = make<Box<double>>(3), what = make<Box<std::string>>("sun"),
                      yes = make<Box<bool>>(true);
    // Orange is accepted for the Fruit parameter because it derives from it.
    const Message* feed = Orange::Type.message(
        "Ripen", std::array{&ValueType<int>::get(), &what->type(), &Orange::Type, &yes->type()});
    ASSERT_NE(feed, nullptr);
    // One string fits neither the version without parameters nor the one with four.
    EXPECT_EQ(Orange::Type.message("Ripen", std::array{&what->type()}), nullptr);

    feed->call(*fruit, std::array<Object*, 4>{grams.get(), what.get(), fruit.get(), yes.get()});
    // Three grams taken twice add 6.
    EXPECT_EQ(fruit->weight, before + 6);
    EXPECT_EQ(fruit->fed, "sun from a fruit");
    EXPECT_THROW(feed->call(*fruit, std::array{grams.get()}), ArgumentException);
    // A string stands where the fruit belongs and can't be cast to one.
    EXPECT_THROW(feed->call(*fruit, std::array{grams.get(), what.get(), what.get(), yes.get()}),
                 InvalidCastException);
}

TEST(Object, TypesKnowTheirBasesInterfacesAndMessages) {
    Ref<Object> orange = Orange::Type.create();
    EXPECT_TRUE(Orange::Type.is(Fruit::Type));
    EXPECT_TRUE(Orange::Type.is(Peelable::Type));
    EXPECT_FALSE(Fruit::Type.is(Orange::Type));
    // Casts across to the second base, whose address differs from that of the Object, so a plain
    // reinterpretation of the pointer would fail.
    EXPECT_EQ(as<Peelable>(orange.get())->layers(), 2);
    EXPECT_EQ(Orange::Type.shortName(), "Orange");
    EXPECT_EQ(orange->ToString(), "Garden.Orange");
    // Without argument types the name alone finds the version that takes nothing, which adds 1.
    Orange::Type.message("Ripen")->call(*orange, {});
    EXPECT_EQ(as<Fruit>(orange.get())->weight, 1);
    EXPECT_EQ(Orange::Type.message("Rot"), nullptr);
}

TEST(Object, ACloneKeepsInnerReferencesInside) {
    Ref<Fruit> a = make<Fruit>(), b = make<Fruit>(), outside = make<Fruit>();
    a->neighbour = b.get();
    b->neighbour = outside.get();
    Ref<Fruit> a2 = make<Fruit>(), b2 = make<Fruit>();
    {
        // While the scope lives, a copied weak reference to a registered original is redirected to
        // its clone.
        CloneScope scope;
        // Both pairs must be registered before anything is copied, as a points to b. The original
        // comes first here, whereas copy takes its target first.
        scope.add(*a, *a2);
        scope.add(*b, *b2);
        Fruit::Type.copy(*a2, *a);
        Fruit::Type.copy(*b2, *b);
    }
    EXPECT_EQ(a2->neighbour.get(), b2.get());
    // Outside has no clone in the scope, so the reference to it stays as it was.
    EXPECT_EQ(b2->neighbour.get(), outside.get());
}

TEST(Object, BoxesHoldValuesOfExactlyOneType) {
    Ref<Object> box = make<Box<std::int32_t>>(7);
    EXPECT_EQ(*unbox<std::int32_t>(box.get()), 7);
    // No conversion happens here: asking for another type gives null.
    EXPECT_EQ(unbox<float>(box.get()), nullptr);
    EXPECT_EQ(box->ToString(), "7");
    EXPECT_TRUE(box->Equals(make<Box<std::int32_t>>(7).get()));
    EXPECT_EQ(box->GetHashCode(), make<Box<std::int32_t>>(7)->GetHashCode());
    EXPECT_NE(box->GetHashCode(), make<Box<std::int32_t>>(8)->GetHashCode());
    EXPECT_EQ(make<Box<IntPtr>>(IntPtr{&box})->GetHashCode(), make<Box<IntPtr>>(IntPtr{&box})->GetHashCode());
}

TEST(Object, ReleaseLaterKeepsAnObjectUntilReleaseNow) {
    // The temporary reference ends here, so the fruit lives on just because it was handed over.
    releaseLater(make<Fruit>());
    EXPECT_EQ(alive, 1);
    releaseNow();
    EXPECT_EQ(alive, 0);
}

} // namespace
