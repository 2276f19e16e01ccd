/*
 * Runs the draws of one box, whatever its kind. A draw first checks that the payment is possible,
 * then collects all rewards in a bundle while counting on a copy of the pity count, and only then
 * hands price, bundle and state changes to the shop's TryCommit. The constructor first brings the
 * saved counts in line with the current table row, so the other methods can rely on their range.
 */
#include "game/shop/ShopBoxModel.h"

#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/ToolManager.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/growth/RewardBundle.h"
#include "game/shop/ShopModel.h"

#include <numeric>

static int CountOf(const std::map<int, int>& counts, int id) {
    const auto found = counts.find(id);
    return found == counts.end() ? 0 : found->second;
}

ShopBoxModel::ShopBoxModel(ShopModel& owner, ShopBoxType type, Row data, Saved saved)
    : owner(owner), type(type), row(std::move(data)), saved(saved) {
    // Summed as 64-bit, so large weights can't overflow. Weights of 70, 25 and 5 give 0.7, 0.25
    // and 0.05.
    const float sum = float(std::accumulate(row.Weights.begin(), row.Weights.end(), int64_t(0)));
    for (const int weight : row.Weights) probabilities.push_back(float(weight) / sum);
    RepairSave();
}

const char* ShopBoxModel::CountdownKey() const { return ShopModel::GetAdvertisementRefreshEventKey(type, BoxId()); }

// Draws counted under another rule don't count for this one.
void ShopBoxModel::RepairSave() {
    // The reference points into the save, so the clamp below corrects the saved count itself, and
    // a box without an entry gets one of 0.
    int& used = saved.adverts[BoxId()];
    used = std::clamp(used, 0, AdvertisementLimit());
    const std::string rule = HasPity() ? fmt::format("{0},{1}", PityLimit(), int(PityGrade())) : "0";
    // Stores the current rule and compares the previous one with it. A limit of 50 for grade 3
    // reads "50,3"; a box with no saved rule yields an empty text, which differs, so its count
    // starts at 0.
    const bool isSameRule = std::exchange(saved.rules[BoxId()], rule) == rule;
    if (!HasPity()) saved.pity.erase(BoxId());
    else if (int& count = saved.pity[BoxId()]; isSameRule && count >= 0) count = std::min(count, PityLimit() - 1);
    else count = 0;
}

// ---- what can be had

bool ShopBoxModel::CanPay(int count, Payment payment) const {
    const WorldModel& world = owner.World();
    if (count != 1 && count != 10) return false;
    if (payment == Payment::Advertisement) return AdvertisementUsedCount() < AdvertisementLimit();
    // KeyCurrency must be tested before it is dereferenced, since a box without keys has none.
    if (payment == Payment::Keys) return KeyCurrency() && world.IsCurrencyEnough(*KeyCurrency(), float(count));
    return world.IsCurrencyEnough(CurrencyType::Diamond, float(Diamonds(count)));
}

int ShopBoxModel::PityCount() const { return HasPity() ? CountOf(saved.pity, BoxId()) : 0; }

std::optional<WeaponGradeType> ShopBoxModel::NextPity(int& count) const {
    // Counts this draw before testing: with a limit of 10 and a count of 9, this is the tenth
    // draw, so it is certain and the count returns to 0.
    if (!HasPity() || ++count < PityLimit()) return {};
    count = 0;
    return PityGrade();
}

int ShopBoxModel::AnyIndex() const { return ToolManager::GetIndexByWeight(row.Weights); }

// ---- drawing

bool ShopBoxModel::TryDraw(int count, Payment payment, Displays& rewards) {
    rewards.clear();
    if (!CanPay(count, payment) || !CanCount(count)) return false;
    // A local copy, so that a refused draw leaves the saved count alone. In a ten-draw it runs on
    // from draw to draw.
    int pity = PityCount();
    RewardBundle bundle;
    Displays drawn;
    for (int i = 0; i < count; i++) if (!Draw(i, NextPity(pity), bundle, drawn)) return false;

    const bool isKey = payment == Payment::Keys;
    const int price = isKey ? count : payment == Payment::Diamonds ? Diamonds(count) : 0;
    return owner.TryCommit(isKey ? *KeyCurrency() : CurrencyType::Diamond, float(price), bundle, [&] {
        Count(count, payment);
        if (HasPity()) saved.pity[BoxId()] = pity;
        // The countdown starts with the draw that uses up the last advert, not with the first.
        if (payment == Payment::Advertisement && ++saved.adverts[BoxId()] >= AdvertisementLimit())
            DataContral::Player->SetEventTime(CountdownKey(), Const::ShopBoxADRefreshTime);
        rewards = std::move(drawn);
        SendEvents(count, payment);
        StateChanged();
        EvtDispatcher::Trigger(Events::OnShopBoxDrawCompleted, type, BoxId(), count);
    });
}

// ---- adverts

int ShopBoxModel::AdvertisementUsedCount() const { return CountOf(saved.adverts, BoxId()); }
int ShopBoxModel::AdvertisementRefreshRemainingSeconds() const { return DataContral::Player->GetEventTime(CountdownKey(), 0); }

void ShopBoxModel::ResetAdvertisementQuota() {
    saved.adverts[BoxId()] = 0;
    StateChanged();
}

void ShopBoxModel::EnsureQuotaReturns() {
    // The limit is tested first, as CountdownKey throws for a box that has no key. A countdown
    // that still runs isn't restarted.
    if (AdvertisementLimit() > 0 && !CanDrawAdvertisement() && AdvertisementRefreshRemainingSeconds() == 0)
        DataContral::Player->SetEventTime(CountdownKey(), Const::ShopBoxADRefreshTime);
}
