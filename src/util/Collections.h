#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

// Scratch arrays for the main thread, all zero. The storage of the last one that came back serves the next.
template <class T> class ArrayPool {
public:
    static std::vector<T> Get(std::int32_t length) {
        std::vector<T> array = std::exchange(s_spare, {});
        array.resize(length);
        return array;
    }
    static void Release(std::vector<T> array) {
        array.clear();
        s_spare = std::move(array);
    }

private:
    inline static std::vector<T> s_spare;
};

namespace StableListSorter {

// `compare` gives a negative number, 0 or a positive one.
template <class List, class Compare> void Sort(List& list, Compare compare) {
    std::stable_sort(list.begin(), list.end(),
                     [&](const auto& a, const auto& b) { return compare(a, b) < 0; });
}

} // namespace StableListSorter

namespace DictionaryHelper {

// Combines the hashes of several parts: HashCode::Init().Append(a).Append(b).Value()
class HashCode {
public:
    explicit constexpr HashCode(std::int32_t value) : m_value(value) {}
    static constexpr HashCode Init() { return HashCode(17); }
    constexpr HashCode Append(std::int32_t add) const {
        return HashCode(static_cast<std::int32_t>(static_cast<std::uint32_t>(m_value) * 31 + add));
    }
    constexpr std::int32_t Value() const { return m_value; }

private:
    std::int32_t m_value;
};

} // namespace DictionaryHelper
