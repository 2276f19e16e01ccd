// One follower: experience lets it rise, gold pays for it. Owned is who has experience.
#pragma once

#include "engine/object/Ref.h"

#include <memory>
#include <string>
#include <vector>

class Template;
struct BaseItemInfo;
struct FriendEffectData;
struct FriendItemData;

enum class FrientGradeType : int { Common, Fine, Rare, Epic };

class FriendItemModel : public Object {
public:
    FriendItemModel(int index, const FriendItemData& data, BaseItemInfo& info);

    int ID() const;
    const std::string& Name() const;
    const std::string& ModelName() const;
    std::shared_ptr<const Template> ModelTra() const;    // to be shown by itself
    std::string Icon() const { return "friend_" + ModelName(); }             // a picture
    FrientGradeType GradeType() const;
    FrientGradeType Grade() const { return GradeType(); }
    const std::vector<const FriendEffectData*>& Effects() const { return effects; }

    int LV() const;                                      // experience over all levels; 0 = not owned
    int Rank() const;                                    // level, from 0
    int MaxLv() const { return Threshold(Rank()); }      // the experience that completes this level
    int LocalLV() const { return LV() - Threshold(Rank() - 1); }
    int LocalMaxLV() const { return MaxLv() - Threshold(Rank() - 1); }
    float Progress() const { return float(LocalLV()) / float(LocalMaxLV()); }
    int RemainLvNum() const { return thresholds.back() - LV(); }
    bool IsMax() const { return LV() >= MaxLv(); }
    bool IsFull() const { return LV() >= thresholds.back(); }
    bool IsEnd() const { return Rank() + 1 >= int(thresholds.size()); }
    bool NeedAdvanced() const { return MaxLv() != thresholds.back(); }       // it isn't the last level
    bool CanAdvanced() const { return IsMax() && !IsEnd(); }
    float Consume() const { return consumes[size_t(Rank())]; }               // gold for the next level
    float Value() const { return values[LV() == 0 ? 0 : size_t(Rank())]; }   // its blow
    float NextValue() const { return values[std::min(size_t(Rank()) + 1, thresholds.size() - 1)]; }
    float GetAttributeValue(int attribute) const;        // of its own

    void AddLV();
    void Advanced();                                     // neither checks nor pays
    bool TryAdvance();
    void RefreshRedPointState() const;

    int SeatIndex() const { return seatIndex; }          // -1 = none
    void EnterSeat(int seat) { seatIndex = seat; }
    void ExitSeat() { seatIndex = -1; }
    bool IsNew = false;                                  // for the screens

private:
    bool CanPayAdvance() const;
    int Threshold(int rank) const { return rank < 0 ? 0 : thresholds[size_t(rank)]; }
    const FriendItemData& data;
    BaseItemInfo& info;
    std::vector<int> thresholds;                         // by level
    std::vector<float> values, consumes;
    std::vector<const FriendEffectData*> effects;
    std::string redPoint;                                // its path
    int seatIndex = -1;
};
