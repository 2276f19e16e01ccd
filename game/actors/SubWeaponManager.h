// Keeps a floating weapon for each seat behind the first that holds one, in an arc above the hero's shoulders.
#pragma once

#include "game/actors/SubWeaponAgent.h"

class SubWeaponManager : public Component {
    COMPONENT(SubWeaponManager, Component)
public:
    void Init(BasePlayer& player);
    void SyncFromEquipment();                            // makes, changes and removes weapons as the seats ask for
    Vec3 GetSlotWorldPosition(int seatIndex) const;
    void StopAllCombat(bool preserveStartedSkills);
    void ResetAgentTransforms();                         // to their places at once
    void DestroyAllSubWeapons();
    SubWeaponAgent* Agent(int seatIndex) const;          // or none

    void OnDestroy() override;

private:
    void CreateAgent(int seatIndex, WeaponItemModel& weapon);
    void DestroyAgent(int seatIndex);

    Ref<BasePlayer> owner;
    std::map<int, Ref<SubWeaponAgent>> agentsBySeat;
};
