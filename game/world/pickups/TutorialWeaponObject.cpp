/*
 * Turns a touch into the hero's first weapon: it is added, equipped at 0 and presented by the
 * scene. The row and the scene are checked before anything changes, and a false result leaves the
 * object lying there.
 */
#include "game/world/pickups/TutorialWeaponObject.h"

#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(TutorialWeaponObject)

bool TutorialWeaponObject::OnTouched(MainPlayer&) {
    const WeaponItemData* const row = FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, WeaponConfigID);
    if (!row) {
        Log::Error(fmt::format("教程武器领取失败：武器配置不存在，ID：{0}", WeaponConfigID));
        return false;
    }
    FreeControl* const scene = FreeControl::Inst();
    if (!scene || !scene->CanStartWeaponGetPresentation()) return false;     // it stays for a later touch
    // Off while the weapon is being added, so that no further touch comes in between; a failed
    // adding switches it on again.
    InteractionCollider->SetEnabled(false);
    WeaponModel::Items created;
    if (!DataContral::Weapon().TryAddWeapons({row}, false, &created)) {
        InteractionCollider->SetEnabled(true);
        return false;
    }
    DataContral::Weapon().Equip(0, created.front()->ID());
    scene->StartWeaponGetPresentation();
    EvtDispatcher::Trigger(Events::OnTutorialWeaponPickedUp, this);
    GetNode().SetActive(false);
    Destroy(GetNode());
    return true;
}
