// The cells of a list of weapons. A weapon keeps its cell when the list is sorted anew, so that the one under the finger stays itself.
#pragma once

#include "engine/object/Node.h"

#include <map>

class WeaponItemModel;

class WeaponCells {
public:
    using Weapons = std::vector<WeaponItemModel*>;

    void SetFirst(Node& cell);                           // hidden from now on; all others are copies of it
    // Exactly these, in this order. New ones still have to be filled.
    void Arrange(const Weapons& weapons);
    const std::vector<Ref<Node>>& Shown() const { return shown; }            // as arranged
    Node* Find(int weaponID) const;                      // or none

private:
    Ref<Node> first;
    std::map<int, Ref<Node>> cells;                      // by weapon
    std::vector<Ref<Node>> shown;
};
