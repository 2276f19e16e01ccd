// Three weapons of one type and grade become one of the next grade. Whatever could refuse is asked before anything changes.
#include "game/growth/WeaponModel.h"

#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponMergeResult.h"

#include <climits>

namespace {
constexpr size_t MaterialCount = 3;

// A weapon without a seat ranks after all seated ones. Merge also reads INT_MAX as "none of the
// materials sat".
int SeatOrder(const WeaponItemModel& weapon) { return weapon.SeatIndex() < 0 ? INT_MAX : weapon.SeatIndex(); }

// Its level carries over, and what it has cost is not paid back.
const WeaponItemModel& Inherited(const WeaponModel::Items& materials) {
    // The highest level wins, then the lowest seat, then the lowest id. With levels 4, 4 and 2,
    // where the second sits in seat 1 and the first nowhere, the second is chosen.
    const auto rank = [](const auto& each) { return std::tuple(-each->LV(), SeatOrder(*each), each->ID()); };
    return **std::ranges::min_element(materials, {}, rank);
}

// Returns null so that a check can log its reason and leave in one statement.
const WeaponItemData* Refuse(const std::string& why) {
    Log::Error("Weapon merge failed: " + why);
    return nullptr;
}
}

// Takes the first table row of the same type whose grade number is one higher. Null comes back for
// no weapon and for a grade that has no successor, and CanMerge relies on that.
const WeaponItemData* WeaponModel::GetNextMergeData(const WeaponItemModel* weapon) {
    if (weapon)
        for (const WeaponItemData& row : DataContral::ExcleData().m_WeaponItemData)
            if (row.WeaponType == weapon->WeaponType() && int(row.WeaponGrade) == int(weapon->GradeType()) + 1) return &row;
    return nullptr;
}

bool WeaponModel::IsSameMergeGroup(const WeaponItemModel* a, const WeaponItemModel* b) {
    return a && b && a->WeaponType() == b->WeaponType() && a->GradeType() == b->GradeType();
}

// Changes nothing, so both the single and the quick merge can ask it before they touch the list.
const WeaponItemData* WeaponModel::CheckMaterials(const Items& materials) const {
    if (materials.size() != MaterialCount) return Refuse("material count must be 3.");
    for (size_t i = 0; i < materials.size(); i++) {
        if (!materials[i]) return Refuse("material is null.");
        const int id = materials[i]->ID();
        // Compares the object as well as the id: a preview or a stale copy that carries a listed
        // id is refused.
        if (Find(id) != materials[i]) return Refuse(fmt::format("material not in weapon list, id:{0}", id));
        // Counts only the entries before this one, so a weapon doesn't match itself.
        if (std::count(materials.begin(), materials.begin() + long(i), materials[i]) > 0)
            return Refuse(fmt::format("duplicate material id:{0}", id));
        if (!IsSameMergeGroup(materials[0].get(), materials[i].get())) return Refuse("material type or grade mismatch.");
    }
    const WeaponItemModel& first = *materials[0];
    const WeaponItemData* target = GetNextMergeData(&first);
    if (!target)
        return Refuse(fmt::format("target weapon config missing, type:{0} grade:{1}",
            EnumName(first.WeaponType()), EnumName(first.GradeType())));
    // No Refuse here, because CanAddWeapons logs its own reason.
    if (!CanAddWeapons({target})) return nullptr;
    // SetLV doesn't check its argument, so the inherited level has to fit the new grade here. With
    // a maximum of 9, an inherited level of 12 is refused.
    const int maxLevel = GetInternalMaxLevel(target->WeaponGrade), level = Inherited(materials).LV();
    if (maxLevel < level)
        return Refuse(fmt::format("target max level is lower than inherited level, target id:{0} target max:{1} inherit lv:{2}",
            target->ID, maxLevel, level));
    return target;
}

// Expects materials that passed CheckMaterials. Make comes first because it can raise, and at that
// point nothing has changed yet. The list and merge events are left to the callers, so a batch can
// send the list event once.
WeaponMergeResult WeaponModel::Merge(const Items& materials, const WeaponItemData& target) {
    const std::shared_ptr<WeaponItemModel> made = Make(target, info->WeaponCreatNum + 1);
    // The level and seat are read before the refunds and UnEquip below wipe them from the
    // materials.
    const WeaponItemModel& inherited = Inherited(materials);
    const int seat = SeatOrder(**std::ranges::min_element(materials, {}, [](const auto& each) { return SeatOrder(*each); }));
    made->SetLV(inherited.LV());

    for (const auto& each : materials) if (each.get() != &inherited) each->ResetLevelAndRefund(false);
    // Must happen while the materials are still listed: Seat and TellSeatChange look them up by
    // id, and RemoveWeapon doesn't clear seats.
    for (const auto& each : materials) if (each->SeatIndex() >= 0) UnEquip(each->SeatIndex());
    Take(made);
    for (const auto& each : materials) RemoveWeapon(each->ID(), false);
    // The new weapon takes the lowest seat the materials had. If they sat in 0 and 2, it goes to 0
    // and seat 2 stays empty. The old id is given as -1 because UnEquip has already reported the
    // departure.
    if (seat != INT_MAX) {
        Seat(seat, made.get());
        TellSeatChange(-1, made->ID(), seat);
    }
    EvtDispatcher::Trigger(Events::OnWeaponValueChange, made->ID());
    return {materials, made};
}

bool WeaponModel::TryMergeWeapons(const Items& materials, WeaponMergeResult& result) {
    const WeaponItemData* target = CheckMaterials(materials);
    if (!target) return false;
    result = Merge(materials, *target);
    EvtDispatcher::Trigger(Events::OnWeaponItemListChange);
    EvtDispatcher::Trigger(Events::OnWeaponMerged);
    return true;
}

// ---- all at once

// Each three keep a seated weapon or one of the highest level, and spend the lowest ones that sit nowhere.
std::vector<WeaponModel::Items> WeaponModel::GetQuickMergeMaterialGroups() const {
    std::vector<Items> groups, triples;
    for (const auto& weapon : items) {
        if (!CanMerge(weapon.get())) continue;
        const auto group = std::ranges::find_if(groups, [&](const Items& each) { return IsSameMergeGroup(each[0].get(), weapon.get()); });
        if (group == groups.end()) groups.push_back({weapon});
        else group->push_back(weapon);
    }
    // Seated weapons come first by seat, then the others from the highest level down.
    const auto keptFirst = [](const auto& each) { return std::pair(SeatOrder(*each), -each->LV()); };
    const auto spentFirst = [](const auto& each) { return std::pair(each->SeatIndex() >= 0, each->LV()); };
    for (Items& group : groups) {
        // Seven weapons give a count of 2. The first two are kept, the other five are sorted for
        // spending, and the triples are (0,2,3) and (1,4,5), so index 6 is left over. No weapon
        // lands in two triples.
        const size_t count = group.size() / MaterialCount;
        std::ranges::stable_sort(group, {}, keptFirst);
        std::ranges::stable_sort(group.begin() + long(count), group.end(), {}, spentFirst);
        for (size_t i = 0; i < count; i++) triples.push_back({group[i], group[count + 2 * i], group[count + 2 * i + 1]});
    }
    return triples;
}

bool WeaponModel::HasQuickMergeWeapons() const {
    // Seated weapons count too. The table is searched only when a group reaches exactly three, so
    // at most once for each group.
    std::map<std::pair<BaseWeaponType, WeaponGradeType>, size_t> counts;
    for (const auto& weapon : items)
        if (++counts[{weapon->WeaponType(), weapon->GradeType()}] == MaterialCount && CanMerge(weapon.get())) return true;
    return false;
}

bool WeaponModel::TryQuickMergeWeapons(std::vector<WeaponMergeResult>& results) {
    results.clear();
    const std::vector<Items> triples = GetQuickMergeMaterialGroups();
    // Runs parallel to triples. Every triple is checked before the first merge, so a refusal
    // leaves all weapons as they were.
    Rows targets;
    for (const Items& triple : triples) {
        targets.push_back(CheckMaterials(triple));
        if (!targets.back()) return false;
    }
    // CheckMaterials asks for room for one new id at a time; this asks for the whole batch.
    if (triples.empty() || !CanAllocateWeaponInstances(targets)) return false;
    for (size_t i = 0; i < triples.size(); i++) {
        results.push_back(Merge(triples[i], *targets[i]));
        EvtDispatcher::Trigger(Events::OnWeaponMerged);
    }
    EvtDispatcher::Trigger(Events::OnWeaponItemListChange);
    return true;
}
