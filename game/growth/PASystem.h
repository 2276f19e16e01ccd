// The player's attributes, from everything that lets him grow, and his combat power.
//
//     PASystem::Inst().GetAttribute(AttributeId::Health);                   // how much he can take
//     // What his hand deals:
//     PASystem::Inst().GetAttributeWithExternalBase(AttributeId::Attack, weapon.Value(), AttributeQueryContext::MainHand);
// All names and texts of attributes come from here too, see BaseAttributeSystem.
#pragma once

#include "engine/time/Routine.h"
#include "game/growth/BaseAttributeSystem.h"

class WeaponItemModel;

class PASystem : public BaseAttributeSystem {
public:
    static PASystem& Inst();
    static AttributeModifier CreateEquipmentModifier(const WeaponItemModel& weapon, int typeID, float value, const std::string& rowID);
    void Init() override;                                // once all models of a load are there

    // ---- sources that say themselves when they changed
    void InitBaseLevelUp();                              // all upgrades
    void RefreshExpLevelModifiers();
    void RefreshAdvancedReward();
    void RefreshStudyModifiers();

    // ---- combat power
    // Before and after: all changes of a frame as one, at its end. Silent in the tower and while the main scene loads.
    Listeners<float, float> CombatPowerChanged{"CombatPowerChanged"};
    float GetMainlineCombatPower() const;                // the one that is shown
    float GetTotalCombatPower() const;                   // a simpler one, without animations and skills: for the tower and its like
    void MarkCombatPowerDirty();
    void SuspendCombatPowerTips() { isTipSuspended = true; }                 // while the main scene loads
    void ResetCombatPowerTipBaseline();

protected:
    void InitializeBaseValues() override;
    void SyncPersistentModifiersToPlayerInfo() override;
    bool EvaluateCondition(AttributeConditionType type, int conditionValue) const override;

private:
    void LoadPersistentModifiers();
    void RefreshUpgrade(int itemID);
    void RefreshEquipmentModifiers();

    void OnMainItemUp(const EvtArgs& args) { RefreshUpgrade(args.Get<int>(0)); }
    void OnWeaponsChanged();
    void OnAttributeRefresh(const EvtArgs& args);
    void FlushCombatPowerChange();

    float lastCombatPower = 0;                           // as last told
    bool isDirty = false, isTrackingReady = false, isTipSuspended = false;
    RoutineHandle flush;
};
