// The world: every feature's model, the currencies, and how far the player has come.
#pragma once

#include "engine/object/Ref.h"
#include "game/core/GameTypes.h"
#include "game/core/save/SaveInfo.h"

#include <memory>
#include <string>

class AreaModel;
class BattlePassModel;
class BuffModel;
class DayTaskModel;
class DungeonModel;
class EnemyCollectionModel;
class EvolveModel;
class ExpItemModel;
class FriendModel;
class OtherModel;
class SceneBoxModel;
class ShopModel;
class SkinModel;
class StudyModel;
class TempAbilityModel;
class TowerModel;
class WeaponModel;
struct LVData;
struct WorldInfo;

class WorldModel : public Object {
public:
    static constexpr float MaxCurrencyAmount = 2147483520.f;                 // the largest float below 2^31

    WorldModel();
    ~WorldModel() override;
    void Init(int id, WorldInfo& info);
    void LaterInit();

    WorldInfo& Info() const { return *info; }
    int ID() const { return id; }

    // In the order in which they are built; each may use those above it in its constructor and Init.
    std::unique_ptr<TempAbilityModel> TempAbilities;
    std::vector<std::unique_ptr<AreaModel>> AreaModels;
    std::unique_ptr<SkinModel> Skin;
    std::unique_ptr<StudyModel> Study;
    std::unique_ptr<OtherModel> Other;
    std::unique_ptr<FriendModel> Friend;
    std::unique_ptr<WeaponModel> Weapon;
    std::unique_ptr<TowerModel> Tower;
    std::vector<DungeonModel*> Dungeons;                                     // the tower
    std::unique_ptr<SceneBoxModel> SceneBox;
    std::unique_ptr<EnemyCollectionModel> EnemyCollection;
    std::unique_ptr<BuffModel> Buff;
    SaveInfo TempPlayerInfo;
    std::unique_ptr<EvolveModel> EvolveSystem;
    std::unique_ptr<ExpItemModel> Exp;
    std::unique_ptr<BattlePassModel> BattlePass;
    std::unique_ptr<ShopModel> Shop;
    std::unique_ptr<DayTaskModel> DayTask;                                   // from LaterInit on

    // ---- currencies. Who changes them saves.
    float GetCurrency(CurrencyType type) const;
    std::string GetCurrencyStr(CurrencyType type) const;
    bool IsCurrencyEnough(CurrencyType type, float num) const;
    void SetCurrency(CurrencyType type, float change);                       // adds; the result stays within 0 and the largest amount
    int GetCurrencyBaseValue(CurrencyType type) const;                       // at the player's level
    void Earn(const std::vector<std::pair<CurrencyType, float>>& amounts);   // all of it, and saves

    // ---- adverts for resources
    int ADNum() const;
    void UseAD();
    void ResetADNum();
    bool TryCreateADResourceReward(CurrencyType& type, float& amount) const;
    int GetADBoxCoinReward() const;

    // ---- player level
    float GetAttributeValue(int attribute) const;                            // 1001 and 1002; 0 for others
    const LVData& GetCurrentLevelData(int playerLevel) const;

    // ---- areas and bosses
    int CurrentAreaIndex() const;
    AreaModel& CurrentArea() const;
    const std::vector<int>& DefeatedAreaBossIndices() const;
    // False when this boss was beaten before. `unlockedAreaIndex` is -1 when no area opens.
    bool TryCompleteAreaBoss(int defeatedAreaIndex, int& unlockedAreaIndex);
    bool HasEncounteredBoss(int bossID) const;
    void MarkBossEncountered(int bossID);

private:
    void InitData();
    const LVData& PlayerLevelRow(const char* without) const;
    int id = 0;
    WorldInfo* info = nullptr;
};
