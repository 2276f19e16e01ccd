// A map handed out for reading only. It copies nothing: what its owner changes shows at once.
#pragma once

#include "engine/base/Errors.h"

#include <map>

// Holds just a pointer to the owner's map, so that map must outlive it and stay at its address.
// Copies of this object look at the same map.
template <class Key, class T>
class ReadOnlyDictionary {
public:
    using Map = std::map<Key, T>;
    explicit ReadOnlyDictionary(const Map& dictionary) : dictionary(&dictionary) {}

    // For keys that have to exist: a missing one throws, and unlike std::map nothing is inserted.
    const T& operator[](const Key& key) const {
        const auto found = dictionary->find(key);
        if (found == dictionary->end()) throw ArgumentError("The given key was not present in the dictionary.", "key");
        return found->second;
    }
    // On a miss value keeps what the caller put there, so a default can be set beforehand.
    bool TryGetValue(const Key& key, T& value) const {
        const auto found = dictionary->find(key);
        if (found != dictionary->end()) value = found->second;
        return found != dictionary->end();
    }
    bool ContainsKey(const Key& key) const { return dictionary->contains(key); }
    size_t Count() const { return dictionary->size(); }
    auto begin() const { return dictionary->begin(); }
    auto end() const { return dictionary->end(); }

private:
    const Map* dictionary;
};
