#pragma once
// A map that keeps the order in which its keys came, for small ones that are made often: all items lie in one piece of
// memory, and an empty one has none. A new item may move the others.

#include <tsl/ordered_map.h>

#include <concepts>
#include <cstdint>
#include <vector>

// Spreads numbers that a peer may have chosen to fall into one place.
template <class K>
struct KeyHash : std::hash<K> {};
template <std::integral K>
struct KeyHash<K> {
  std::size_t operator()(K key) const { return static_cast<std::uint64_t>(key) * 0x9E3779B97F4A7C15u >> 32; }
};

template <class K, class V>
using OrderedMap =
    tsl::ordered_map<K, V, KeyHash<K>, std::equal_to<K>, std::allocator<std::pair<K, V>>, std::vector<std::pair<K, V>>>;
