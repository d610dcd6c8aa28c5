#pragma once

#include <algorithm>
#include <initializer_list>
#include <stdexcept>
#include <utility>
#include <vector>

namespace engine {

// A small map that keeps its entries in the order of insertion, also after removals. Look-ups are linear, and adding
// or removing moves the other entries.
template <class Key, class Value>
class OrderedMap {
public:
    using Entry = std::pair<Key, Value>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
    }

    template <class K>
    Value* Find(const K& key) {
        for (Entry& entry : _entries)
            if (entry.first == key) return &entry.second;
        return nullptr;
    }
    template <class K>
    const Value* Find(const K& key) const {
        return const_cast<OrderedMap*>(this)->Find(key);
    }
    Value& operator[](const Key& key) {
        if (Value* value = Find(key)) return *value;
        return _entries.emplace_back(key, Value()).second;
    }
    const Value& at(const Key& key) const {
        if (const Value* value = Find(key)) return *value;
        throw std::out_of_range("no such key");
    }
    template <class K>
    bool contains(const K& key) const {
        return Find(key) != nullptr;
    }
    bool erase(const Key& key) {
        const auto found = std::ranges::find(_entries, key, &Entry::first);
        if (found == _entries.end()) return false;
        _entries.erase(found);
        return true;
    }
    void clear() { _entries.clear(); }

    std::size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    // Written out, since a defaulted one needs the value's type before it is complete.
    bool operator==(const OrderedMap& other) const { return _entries == other._entries; }

private:
    std::vector<Entry> _entries;
};

}  // namespace engine
