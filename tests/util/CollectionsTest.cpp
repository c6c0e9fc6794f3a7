/*
 * Tests the small containers and helpers: two caches that drop their least recently used entries,
 * a cache of shared strings, signals, pooled arrays, a stable sort, a hash and a tuple. The cache
 * tests follow the order of use step by step, so each line depends on the ones before it. The
 * signal tests watch what happens when callbacks are removed and freed, since freeing one can run
 * code that reaches back into the signal.
 */
#include "util/Collections.h"
#include "util/LRUCacheMap.h"
#include "util/ReferencedLRUCacheMap.h"
#include "util/ReturnTuple.h"
#include "util/Signal.h"
#include "util/StringCacheByChars.h"

#include <gtest/gtest.h>

namespace {

TEST(LRUCacheMap, ReplacesTheLeastRecentlyUsed) {
    LRUCacheMap<std::string, int> map(2);
    map.Add("a", 1, false);
    map.Add("b", 2, false);
    // Reading is a use as well: it leaves "b" as the oldest, so "c" pushes out "b" and not "a".
    EXPECT_EQ(*map.TryGetValue("a"), 1);
    map.Add("c", 3, false);
    EXPECT_EQ(map.TryGetValue("b"), nullptr);

    EXPECT_EQ(map.Add("a", 9, false), 1); // keeps the earlier value, and counts as a use
    EXPECT_EQ(map.Add("d", 4, false), 4);
    EXPECT_EQ(map.TryGetValue("c"), nullptr);
    EXPECT_EQ(map.Add("a", 9, true), 9);
    EXPECT_TRUE(map.UpdateValue("d", 5));
    EXPECT_FALSE(map.UpdateValue("c", 5));
    // The map holds "a" and "d" here. That "a" goes shows that the write to it doesn't leave it
    // newer than the later update of "d".
    map.Add("e", 6, false);
    EXPECT_EQ(map.TryGetValue("a"), nullptr);
}

struct Layout {
    std::string text;
    std::string* released;
    // Appends instead of setting a flag, so that a second release or a wrong order would show in
    // the text.
    void OnValueReleased() { *released += text; }
};

struct ReferencedMap : testing::Test {
    using Map = ReferencedLRUCacheMap<std::string, Layout>;
    std::string released;

    Map::Handle add(Map& map, const std::string& key) { return map.AddNew(key, {key, &released}); }
    static std::string order(Map& map) {
        std::string keys;
        map.forEach([&](auto& entry) { keys += entry.key; });
        return keys;
    }
};

TEST_F(ReferencedMap, DropsOnlyWhatNobodyReferences) {
    // The limit is two entries, and no unreferenced ones are kept beyond it.
    Map map(2, 0);
    auto a = add(map, "a"), b = add(map, "b"), c = add(map, "c");
    EXPECT_EQ(order(map), "abc"); // all in use, so it grew
    map.AddRef(a);
    map.ReleaseRef(a);
    EXPECT_TRUE(a->IsValid());
    // The count was 1 after adding, 2 after AddRef() and 1 after the first release. Now it is 0,
    // and as three entries exceed the limit, "a" is dropped at once.
    map.ReleaseRef(a);
    EXPECT_FALSE(a->IsValid());
    EXPECT_EQ(map.TryGetValue("a"), nullptr);
    map.ReleaseRef(a); // too often
    EXPECT_EQ(released, "a");

    // A handle outlives the removal of its entry: a new reference puts it back into the map, at
    // the end.
    map.AddRef(a);
    EXPECT_TRUE(a->IsValid());
    EXPECT_EQ(map.TryGetValue("a"), a);
    EXPECT_EQ(order(map), "bca");
}

TEST_F(ReferencedMap, KeepsSomeUnreferencedEntriesAndReplacesTheOldest) {
    Map map(2, 1);
    auto a = add(map, "a"), b = add(map, "b");
    // Unreferenced entries stand in front in the order of their release, so "b" is the first to be
    // replaced although "a" was added earlier.
    map.ReleaseRef(b);
    map.ReleaseRef(a);
    EXPECT_EQ(order(map), "ba");
    add(map, "c");
    EXPECT_EQ(released, "b");
    EXPECT_FALSE(b->IsValid());
    add(map, "d"); // one unreferenced entry always stays
    EXPECT_EQ(order(map), "acd");
    map.AddRef(a);
    EXPECT_EQ(order(map), "cda");
    EXPECT_THROW(add(map, "a"), InvalidOperationException);
    EXPECT_EQ(order(map), "cda");

    // Clear() doesn't call OnValueReleased(), and a late release through an old handle doesn't
    // either.
    map.Clear();
    map.ReleaseRef(a);
    EXPECT_EQ(order(map), "");
    EXPECT_EQ(released, "b");
}

TEST(StringCache, SharesEqualTextsUpToItsLimit) {
    // Texts of up to three characters are kept, two at a time. Add() still returns a longer one,
    // but doesn't store it.
    StringUtility::StringCacheByChars cache(3, 2);
    const auto abc = cache.Add("abc");
    EXPECT_EQ(cache.Add("abc"), abc);
    EXPECT_EQ(cache.GetFromString("abc"), abc);
    EXPECT_EQ(*cache.Add("long"), "long");
    EXPECT_EQ(cache.GetFromString("long"), nullptr);
    cache.Add("x");
    cache.Add("y");
    EXPECT_EQ(cache.GetFromString("abc"), nullptr);
}

struct Subscription {
    Signal<>& signal;
    Signal<>::Id id;
    // Runs when the callback that holds it is freed, thus in the middle of another remove() on the
    // same signal.
    ~Subscription() { signal.remove(id); }
};

TEST(Signal, ACallbackThatIsFreedMayRemoveOthers) {
    Signal<> signal;
    int heard = 0;
    const auto hear = [&] { ++heard; };
    signal.add(hear);
    const auto first = signal.add({});
    const auto second = signal.add(hear);
    signal.remove(first);
    const auto holder = signal.add([held = std::make_shared<Subscription>(signal, second)] {});
    signal.add(hear);
    signal.add(hear);
    // Frees the callback and with it the subscription, which removes `second`. The first `hear`
    // and the last two remain, hence 3.
    signal.remove(holder);
    signal();
    EXPECT_EQ(heard, 3);
}

TEST(Signal, ManyLeaveOneByOneAndAreFreedAtOnce) {
    Signal<> signal;
    const auto heard = std::make_shared<int>();
    std::vector<Signal<>::Id> ids;
    for (int i = 0; i < 50'000; ++i) ids.push_back(signal.add([heard] { ++*heard; }));
    for (std::size_t i = 3; i < ids.size(); ++i) {
        signal.remove(ids[i]);
        signal.remove(ids[i]);
        // One owner is `heard` itself, the others are the callbacks that remain. At i = 3 one of
        // 50,000 has gone, which leaves 49,999 + 1 = 3 + 50,000 - 3. The second remove() of the
        // same id must change nothing.
        ASSERT_EQ(heard.use_count(), 3 + ids.size() - i);
    }
    signal();
    EXPECT_EQ(*heard, 3);
}

TEST(Collections, SmallHelpers) {
    std::vector<int> array = ArrayPool<int>::Get(3);
    array[1] = 7;
    ArrayPool<int>::Release(std::move(array));
    // The array from the pool has the size asked for and is zeroed: the 7 must not come back.
    EXPECT_EQ(ArrayPool<int>::Get(2), std::vector<int>(2));

    std::vector<std::string> names{"b1", "a1", "b2", "a2"};
    // Compares first letters only, so the digits show whether equal elements keep their order.
    StableListSorter::Sort(names, [](const auto& x, const auto& y) { return x[0] - y[0]; });
    EXPECT_EQ(names, (std::vector<std::string>{"a1", "a2", "b1", "b2"}));

    EXPECT_EQ(DictionaryHelper::HashCode::Init().Append(1).Append(2).Value(), 16370);

    const ReturnTuple<bool, std::int64_t, std::string, std::int64_t, int, std::string, int> results;
    EXPECT_TRUE(!results.value_0 && results.value_5.empty() && results.value_6 == 0);
}

} // namespace
