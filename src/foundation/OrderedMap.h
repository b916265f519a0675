#pragma once
// A map that keeps the order in which its keys came, for small ones that are made often: all items lie in one piece of
// memory, and an empty one has none. A new item may move the others.

#include <tsl/ordered_map.h>

#include <vector>

template <class K, class V>
using OrderedMap = tsl::ordered_map<K, V, std::hash<K>, std::equal_to<K>, std::allocator<std::pair<K, V>>,
                                    std::vector<std::pair<K, V>>>;
