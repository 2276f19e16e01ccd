/*
 * Ties three pages to their toggles and keeps the hero on the stage in step with the weapon in
 * seat 0. Init finds the page roots, brings up the stage, and only then initialises the pages and
 * shows the first. Later weapon changes arrive as events, and Close takes the stage away again.
 */
#include "game/screens/weapons/WeaponPanel.h"

#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/PlayerModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/growth/SkinRoot.h"
#include "game/screens/weapons/EquipRoot.h"
#include "game/screens/weapons/MergeRoot.h"
#include "game/ui/FeatureEntry.h"
#include "game/ui/UIRoot.h"
#include "game/ui/UITouchRotate.h"
#include "game/world/FreeControl.h"
#include "game/world/ShowPlayer.h"

COMPONENT_TYPE(WeaponPanel)

ShowPlayer* WeaponPanel::ShowHero(RawImage& picture) {
    Node* const stage = FreeControl::ShowScene({"Show_Player"});
    ShowPlayer* const hero = stage ? stage->GetInChildren<ShowPlayer>() : nullptr;
    // GetOrAdd keeps a single rotating component on the picture, however often the hero is shown.
    if (hero) picture.GetNode().GetOrAdd<UITouchRotate>().SetTarget(&hero->GetNode());
    return hero;
}

void WeaponPanel::Init() {
    BasePanel::Init();
    Equip = At<EquipRoot>("Root/EquipRoot");
    Merge = At<MergeRoot>("Root/MergeRoot");
    Skin = At<SkinRoot>("Root/SkinRoot");
    MergeRootTra = Merge->GetNode();
    MergeTge = At<Toggle>("Root/Bottom/RootToggleList/Merge");
    ExitBtn = At<Button>("Root/Bottom/Exit");

    // Two pictures show the hero, one on each of two pages, and both need the drag. The hero kept
    // for later comes from the second call.
    ShowHero(At<RawImage>("Root/SkinRoot/Top/Player"));
    hero = ShowHero(At<RawImage>("Root/EquipRoot/Top/Player"));
    ShowWeapon();
    if (hero) hero->SelectSkin(DataContral::Skin().CurrentSkinID());
    EvtDispatcher::AddListener(Events::OnCurrentWeaponChange, Bind<&WeaponPanel::OnCurrentWeaponChange>(this));

    Equip->Init();
    Merge->Init();
    Skin->Init();
    pages.Add(At<Toggle>("Root/Bottom/RootToggleList/Equip"), Equip->GetNode());
    // The guard is asked when the page is to be entered, so a feature that opens later needs no
    // new setup.
    pages.Add(*MergeTge, *MergeRootTra, [this] { return FeatureEntry::TryEnter(GetNode(), FeatureId::Merge); });
    pages.Add(At<Toggle>("Root/Bottom/RootToggleList/Skin"), Skin->GetNode(),
        [this] { return FeatureEntry::TryEnter(GetNode(), FeatureId::EquipmentCharacter); });
    // Added before the first Show, so that ShowPage hears of page 0 as well.
    pages.onShown.Add(Bind<&WeaponPanel::ShowPage>(this));
    pages.Show(0);
}

void WeaponPanel::ShowPage(int index) {
    // This page has no guard on its toggle; its content is hidden here while the feature is
    // closed.
    if (index == 0) EngineExtension::SetActiveBetter(&Equip->GetNode(), DataContral::Player->Features->IsOpen(FeatureId::Equipment));
    if (index == 1) Merge->ResetMergeState();
    if (index == 2) Skin->Enter();
}

void WeaponPanel::ShowWeapon() { if (hero) hero->SetWeapon(DataContral::Weapon().GetCurrentWeapon(0)); }

void WeaponPanel::Close() {
    BasePanel::Close();
    FreeControl::HideScene();
}
