// A box that the player draws from: a grade by chance, then anything of that grade. Every so many draws the grade is certain.
//
// The Try functions pay, save and return true with one reward for each draw, or change nothing.
#pragma once

#include "engine/object/Callback.h"
#include "game/core/ItemDisplayInfo.h"

#include <map>
#include <optional>

class RewardBundle;
class ShopModel;

class ShopBoxModel : public Object {
public:
    using Displays = std::vector<ItemDisplayInfo>;
    ~ShopBoxModel() override = default;

    Listeners<> StateChanged{"ShopBox.StateChanged"};

    ShopBoxType BoxType() const { return type; }
    int BoxId() const { return row.Id; }                 // together with its type
    const std::string& Key() const { return row.Key; }   // of its looks
    const std::string& Name() const { return row.Name; }
    const std::vector<float>& Probabilities() const { return probabilities; }        // by grade, then the scrolls of a weapon box

    // ---- for diamonds
    int SingleConsume() const { return row.Consume; }
    virtual int TenConsume() const = 0;
    bool CanDrawSingle() const { return CanPay(1, Payment::Diamonds); }
    bool CanDrawTen() const { return CanPay(10, Payment::Diamonds); }
    bool TryDrawSingle(Displays& rewards) { return TryDraw(1, Payment::Diamonds, rewards); }
    bool TryDrawTen(Displays& rewards) { return TryDraw(10, Payment::Diamonds, rewards); }

    // ---- for a key each; 1 or 10 at once
    virtual std::optional<CurrencyType> KeyCurrency() const { return {}; }
    bool CanDrawWithKey(int count) const { return CanPay(count, Payment::Keys); }
    bool TryDrawWithKey(int count, Displays& rewards) { return TryDraw(count, Payment::Keys, rewards); }

    // ---- for an advert that was watched, a few times an hour
    int AdvertisementUsedCount() const;
    int AdvertisementLimit() const { return row.FreeADNum; }
    int AdvertisementRefreshRemainingSeconds() const;
    bool CanDrawAdvertisement() const { return CanPay(1, Payment::Advertisement); }
    bool TryDrawAfterAdvertisement(Displays& rewards) { return TryDraw(1, Payment::Advertisement, rewards); }
    void ResetAdvertisementQuota();                      // doesn't save
    void EnsureQuotaReturns();                           // an old save may have used it up without a countdown

    // ---- the certain grade
    bool HasPity() const { return PityLimit() > 0; }
    int PityCount() const;                               // draws since the last certain one
    int PityLimit() const { return row.PityInfo.size() == 2 ? row.PityInfo[0] : 0; }
    WeaponGradeType PityGrade() const { return HasPity() ? WeaponGradeType(row.PityInfo[1]) : WeaponGradeType::Common; }

protected:
    enum class Payment { Diamonds, Keys, Advertisement };

    // What both tables say of a box.
    struct Row {
        int Id = 0;
        std::string Name, Key;
        std::vector<int> Weights;
        int Consume = 0, FreeADNum = 0;
        std::vector<int> PityInfo;
    };
    struct Saved {
        std::map<int, int>& adverts;
        std::map<int, int>& pity;
        std::map<int, std::string>& rules;               // the rule under which the draws were counted
    };
    ShopBoxModel(ShopModel& owner, ShopBoxType type, Row row, Saved saved);

    // Draw number `index` of this payment. False refuses them all.
    virtual bool Draw(int index, std::optional<WeaponGradeType> certain, RewardBundle& bundle, Displays& rewards) = 0;
    virtual bool CanCount(int) const { return true; }
    virtual void Count(int, Payment) {}                  // within the payment
    virtual void SendEvents(int, Payment) const {}       // after it

    int AnyIndex() const;                                // by the weights
    int Diamonds(int count) const { return count == 1 ? SingleConsume() : TenConsume(); }

private:
    const char* CountdownKey() const;
    bool CanPay(int count, Payment payment) const;
    bool TryDraw(int count, Payment payment, Displays& rewards);
    std::optional<WeaponGradeType> NextPity(int& count) const;
    void RepairSave();

    ShopModel& owner;
    const ShopBoxType type;
    const Row row;
    Saved saved;
    std::vector<float> probabilities;
};
