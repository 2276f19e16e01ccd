// The weapon screen: pages for wearing, merging and characters, with the hero on his stage behind them.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/ui/BasePanel.h"
#include "game/ui/Pages.h"

class EquipRoot;
class MergeRoot;
class ShowPlayer;
class SkinRoot;

class WeaponPanel : public BasePanel {
    COMPONENT(WeaponPanel, BasePanel)
public:
    Ref<EquipRoot> Equip;
    Ref<MergeRoot> Merge;
    Ref<SkinRoot> Skin;
    // ---- for the tutorial
    Ref<Node> MergeRootTra;                              // active while merging shows
    Ref<Toggle> MergeTge;
    Ref<Button> ExitBtn;

    void Init() override;
    void Close() override;

    // Lets a finger that drags across the picture turn the hero on his stage. None without a main scene.
    static ShowPlayer* ShowHero(RawImage& picture);

private:
    void ShowPage(int index);
    void OnCurrentWeaponChange(const EvtArgs& args) { if (args.Get<int>(2) == 0) ShowWeapon(); }
    void ShowWeapon();

    Ref<ShowPlayer> hero;
    Pages pages;
};
