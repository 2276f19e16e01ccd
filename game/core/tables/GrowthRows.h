// Rows of the tables that make the player grow. Content says what stands in them; nothing changes a row after loading.
#pragma once

#include "engine/base/Describe.h"
#include "game/core/GameTypes.h"

#include <cstdint>
#include <string>
#include <vector>

// Every attribute id that the game knows. A percentage partner has ten times the id.
struct AttributeTypeData {
    int ID = 0;
    std::string Name, ShortName;
    bool IsScale = false;
    float BaseValue = 0, MinValue = 0, MaxValue = 0;
    std::string tip;
};
DESCRIBE(AttributeTypeData, (), (ID, Name, ShortName, IsScale, BaseValue, MinValue, MaxValue, tip))

// What a new weapon may roll, by grade. Values lie on a grid of 0.0001.
struct WeaponAffixPoolData {
    WeaponGradeType RankID = {};
    int Weight = 0;
    std::string Info;
    int AttributeList = 0;
    float MinValue = 0, MaxValue = 0;
};
DESCRIBE(WeaponAffixPoolData, (), (RankID, Weight, Info, AttributeList, MinValue, MaxValue))

// What a weapon gains at its levels.
struct WeaponEffectData {
    int EffectID = 0, TargetLV = 0;
    std::string Info;
    bool IsOnlyMain = false;
    int Attribute = 0;
    float Value = 0;
};
DESCRIBE(WeaponEffectData, (), (EffectID, TargetLV, Info, IsOnlyMain, Attribute, Value))

// One row for each rank of the forge, from 1.
struct WeaponForgeData {
    int Rank = 0, NeedLV = 0, NeedStoneNum = 0;
    std::vector<int> ConsumeTypes, ConsumeNums, WeaponUpgradeTicketNum;
    float TicketProbability = 0, WeaponProbability0 = 0, WeaponProbability1 = 0, WeaponProbability2 = 0;
    float WeaponProbability3 = 0;
};
DESCRIBE(WeaponForgeData, (), (Rank, NeedLV, NeedStoneNum, ConsumeTypes, ConsumeNums, WeaponUpgradeTicketNum, TicketProbability,
    WeaponProbability0, WeaponProbability1, WeaponProbability2, WeaponProbability3))

// Power per second = random factor * (BaseDPS + ExtraDPS + LVDPSAdd * level).
struct WeaponGradeData {
    WeaponGradeType WeaponGrade = {};
    int MaxLv = 0, AffixNum = 0;
    float BaseDPS = 0, ExtraDPS = 0, LVDPSAdd = 0;
    std::vector<float> RandomK;
};
DESCRIBE(WeaponGradeData, (), (WeaponGrade, MaxLv, AffixNum, BaseDPS, ExtraDPS, LVDPSAdd, RandomK))

// All weapons.
struct WeaponItemData {
    int ID = 0;
    std::string Image;
    BaseWeaponType WeaponType = {};
    std::string Name;
    WeaponGradeType WeaponGrade = {};
    int EffectID = 0, MaxComboNum = 0;
    float LastHitMultiplier = 0;
    std::string SkillId;
};
DESCRIBE(WeaponItemData, (), (ID, Image, WeaponType, Name, WeaponGrade, EffectID, MaxComboNum, LastHitMultiplier, SkillId))

// How each kind of weapon strikes.
struct WeaponTypeData {
    BaseWeaponType WeaponType = {};
    float AttRange = 0, AttAnimationTime = 0, AttWaitTime = 0, DamageMultiplier = 0, KnockbackX = 0;
    float KnockbackY = 0;
};
DESCRIBE(WeaponTypeData, (), (WeaponType, AttRange, AttAnimationTime, AttWaitTime, DamageMultiplier, KnockbackX, KnockbackY))

// Cost of the way from level LV, as shown, to the next one.
struct WeaponValueData {
    int ID = 0, LV = 0;
    float CoinConsume = 0;
    std::vector<int> ConsumeType;
    std::vector<float> OtherConsume;
};
DESCRIBE(WeaponValueData, (), (ID, LV, CoinConsume, ConsumeType, OtherConsume))

// Ranks of evolution, from 0. A reward is [attribute, value].
struct AdvancedData {
    int Rank = 0;
    std::vector<float> Value1, Value2, Value3;
    CurrencyType ConsumeType1 = {};
    float Consume1 = 0;
    CurrencyType ConsumeType2 = {};
    float Consume2 = 0;
    CurrencyType ConsumeType3 = {};
    float Consume3 = 0;
};
DESCRIBE(AdvancedData, (), (Rank, Value1, Value2, Value3, ConsumeType1, Consume1, ConsumeType2, Consume2, ConsumeType3, Consume3))

// Levels of the upgrades, from 0. Those between two rows are worked out.
struct BaseUpgradeData {
    int ID = 0, LV = 0;
    float Value = 0;
    CurrencyType MainConsumeType = {};
    float MainConsume = 0;
    CurrencyType ConsumeType1 = {};
    float Consume1 = 0;
    CurrencyType ConsumeType2 = {};
    float Consume2 = 0;
};
DESCRIBE(BaseUpgradeData, (), (ID, LV, Value, MainConsumeType, MainConsume, ConsumeType1, Consume1, ConsumeType2, Consume2))

// Levels of the player, from 1 and in order.
struct LVData {
    int LV = 0;
    int64_t MaxExp = 0, OneMaxExp = 0;
    float DPSValue = 0, HPValue = 0;
    int Currency0 = 0, Currency1 = 0, Currency2 = 0, Currency3 = 0, Currency4 = 0, Currency5 = 0;
    int Currency6 = 0, Currency7 = 0, Currency8 = 0, ADCurrency0 = 0, ADCurrency1 = 0;
    int ADCurrency2 = 0, ADCurrency4 = 0, ADCurrency5 = 0;
    std::vector<int> ADWeights;
    int ADBoxCoinReward = 0;
};
DESCRIBE(LVData, (), (LV, MaxExp, OneMaxExp, DPSValue, HPValue, Currency0, Currency1, Currency2, Currency3, Currency4, Currency5, Currency6,
    Currency7, Currency8, ADCurrency0, ADCurrency1, ADCurrency2, ADCurrency4, ADCurrency5, ADWeights, ADBoxCoinReward))

// What reaching a level pays.
struct LVRewardData {
    int LV = 0;
    CurrencyType RewardType = {};
    int RewardNum = 0;
};
DESCRIBE(LVRewardData, (), (LV, RewardType, RewardNum))

// The upgrades. MaxLv has one entry for each rank; UnlockConditions is [0] or [upgrade, level].
struct UpgradeItemData {
    int ID = 0;
    std::string Name, ImageName;
    int Attribute = 0;
    std::string Info;
    int CanADUP = 0;
    std::vector<int> MaxLv;
    bool IsMath = false;
    int DataID = 0;
    std::vector<int> UnlockConditions;
};
DESCRIBE(UpgradeItemData, (), (ID, Name, ImageName, Attribute, Info, CanADUP, MaxLv, IsMath, DataID, UnlockConditions))

// What a character gains at its levels.
struct SkinEffectData {
    int EffectID = 0, TargetLV = 0;
    std::string Info;
    bool IsGlobal = false;
    int Attribute = 0;
    float Value = 0;
};
DESCRIBE(SkinEffectData, (), (EffectID, TargetLV, Info, IsGlobal, Attribute, Value))

// Characters: 5 card costs for the stars, 6 highest levels for 0 to 5 stars.
struct SkinItemData {
    int ID = 0;
    std::string Key, Name;
    WeaponGradeType SkinGrade = {};
    int ValueDataID = 0, EffectID = 0;
    std::vector<int> StarNeedCards, MaxLvList;
    BaseWeaponType WeaponSpecialization = {};
    int AttributeID = 0;
    float AttributeValue = 0;
};
DESCRIBE(SkinItemData, (), (ID, Key, Name, SkinGrade, ValueDataID, EffectID, StarNeedCards, MaxLvList, WeaponSpecialization, AttributeID,
    AttributeValue))

// Levels of the characters, from 1. Those between two rows are worked out.
struct SkinValueData {
    int ID = 0, LV = 0;
    float DPSValue = 0, HPValue = 0, Consume = 0;
};
DESCRIBE(SkinValueData, (), (ID, LV, DPSValue, HPValue, Consume))

// What a follower gains at its levels.
struct FriendEffectData {
    int FriendID = 0, EffectID = 0, TargetLV = 0;
    std::string Info;
    std::vector<int> AttributeList;
    std::vector<float> ValueList;
};
DESCRIBE(FriendEffectData, (), (FriendID, EffectID, TargetLV, Info, AttributeList, ValueList))

// Followers. EXP has one entry for each level.
struct FriendItemData {
    int ID = 0;
    std::string Image, Name;
    int Rank = 0;
    std::vector<int> EXP;
};
DESCRIBE(FriendItemData, (), (ID, Image, Name, Rank, EXP))

// A follower's rows stand for its levels in their order.
struct FriendValueData {
    int FriendID = 0, LV = 0;
    std::string Info;
    float AttackValue = 0, Consume = 0;
};
DESCRIBE(FriendValueData, (), (FriendID, LV, Info, AttackValue, Consume))

// The chain of studies, from 1.
struct StudyItemData {
    int ID = 0;
    std::vector<int> Attribute;
    std::string Info;
    int SpecialLV = 0;
    CurrencyType ConsumeType = {};
    int Consume = 0;
    float Time = 0;
    std::vector<float> AttributeValue;
};
DESCRIBE(StudyItemData, (), (ID, Attribute, Info, SpecialLV, ConsumeType, Consume, Time, AttributeValue))
