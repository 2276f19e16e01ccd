/*
 * Shows a weapon on a displayed model and plays the idle clip of that weapon's type. SetWeapon
 * starts the idle first and only then refreshes the weapon nodes, so the pose changes even when no
 * main weapon group is set. PlayWeaponIdle and SelectSkin both work on the model that OnMade
 * finds, so OnMade has to come first.
 */
#include "game/world/ShowPlayer.h"

#include "engine/animation/Animation.h"
#include "game/actors/CharacterModel.h"
#include "game/actors/PlayerWeaponModelUtility.h"
#include "game/growth/WeaponItemModel.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(ShowPlayer)

void ShowPlayer::OnMade() {
    AnimationPlayer* const player = GetNode().GetInChildren<AnimationPlayer>();
    model = player ? &player->GetNode() : nullptr;
    // Needs model from the step above, or the idle of the bare hands would not start.
    ClearWeapon();
}

void ShowPlayer::SetWeapon(const WeaponItemModel* weapon) {
    const BaseWeaponType type = weapon ? weapon->WeaponType() : BaseWeaponType::Empty;
    PlayWeaponIdle(type);
    if (!WeaponGroupTra) return;
    PlayerWeaponModelUtility::Refresh(WeaponGroupTra.Get(), OffHandWeaponGroupTra.Get(), weapon, PlayerWeaponAnimSet::Find(type));
    FreeControl::RequestShowOutlineRefresh();
}

void ShowPlayer::PlayWeaponIdle(BaseWeaponType type) {
    AnimationPlayer* const player = model ? model->Get<AnimationPlayer>() : nullptr;
    if (!player) return;
    const PlayerWeaponAnimSet* const set = PlayerWeaponAnimSet::Find(type);
    if (!set) return Log::Warning(fmt::format("未找到武器配置: {0}，请检查 Resources/Config/WeaponConfig 下是否存在对应配置。", EnumName(type)));
    if (!set->Idle) return;
    // Begins the idle at its first frame, whatever time its state had reached.
    if (ClipState* const state = player->Play(0, set->Idle, set->LocomotionFadeDuration)) state->SetTime(0);
}

bool ShowPlayer::SelectSkin(int skinID) {
    return CharacterModel::Select("ShowPlayer", GetNode(), model.Get(), skinID, WeaponGroupTra.Get(), OffHandWeaponGroupTra.Get());
}
