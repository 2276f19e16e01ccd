/*
 * Matches weapons to cells by ID: known cells are reused, missing ones copied from the hidden
 * first cell, and those left over destroyed.
 */
#include "game/screens/weapons/WeaponCells.h"

#include "engine/object/Template.h"
#include "game/growth/WeaponItemModel.h"

void WeaponCells::SetFirst(Node& cell) {
    first = cell;
    cell.SetActive(false);
}

void WeaponCells::Arrange(const Weapons& weapons) {
    std::map<int, Ref<Node>> before = std::exchange(cells, {});
    shown.clear();
    for (const WeaponItemModel* weapon : weapons) {
        // Taking the cell out of before saves it, as whatever remains there is destroyed at the
        // end.
        auto known = before.extract(weapon->ID());
        if (!known) {
            shown.emplace_back(Instantiate(*first, first->Parent()));
            shown.back()->SetActive(true);
            cells[weapon->ID()] = shown.back();
        } else shown.push_back(cells.insert(std::move(known)).position->second);
        // The size already counts this cell, so the first weapon lands one place behind the hidden
        // cell.
        const int place = first->SiblingIndex() + int(shown.size());
        if (place >= first->Parent()->ChildCount() || &first->Parent()->Child(place) != shown.back()) shown.back()->SetSiblingIndex(place);
    }
    for (const auto& [id, cell] : before) if (cell) ::Destroy(*cell);
}

Node* WeaponCells::Find(int weaponID) const {
    const auto found = cells.find(weaponID);
    return found == cells.end() ? nullptr : found->second.Get();
}
