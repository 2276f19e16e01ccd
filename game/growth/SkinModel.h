// The characters: cards, stars and levels, and the one that is worn.
//
// The Try functions pay and return true, or change nothing.
#pragma once

#include "engine/object/Ref.h"
#include "game/core/GameTypes.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class SkinItemModel;
struct SkinInfo;

class SkinModel : public Object {
public:
    using Items = std::vector<std::unique_ptr<SkinItemModel>>;
    static constexpr int DefaultSkinID = 1001;           // everybody has this one

    explicit SkinModel(SkinInfo& info);                  // raises InvalidOperation when a table or the record is broken
    ~SkinModel() override;

    const Items& GetItems() const { return items; }      // in the order of the table
    SkinItemModel* GetItem(int skinID) const;            // logs a miss
    int CurrentSkinID() const;
    SkinItemModel& GetCurrentSkin() const;

    bool CanAddCards(int skinID, int count) const;       // logs why not
    bool TryAddCards(int skinID, int count) { return TryAddCards({{skinID, count}}); }
    bool TryAddCards(const std::map<int, int>& cards);                       // all or none
    bool TryUnlock(int skinID);
    bool TryAdvance(int skinID);                         // one more star
    bool TryLevelUp(int skinID);
    bool TryEquip(int skinID);

    void RefreshSkinAttribute();                         // what all characters give, anew

    [[noreturn]] static void FailInit(const std::string& why);

private:
    SkinItemModel* Find(int skinID, const char* operation) const;
    void SyncInfo();                                     // one record for each row
    bool TryPayCards(SkinItemModel& item);
    void TellChange(int skinID, SkinChangeType change);

    SkinInfo& info;
    Items items;
};
