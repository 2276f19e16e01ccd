// The third page of the weapon screen: who carries the ember. SkinModel unlocks, raises and changes the characters.
#pragma once

#include "engine/object/Node.h"

class BaseSkinItem;
class ShowPlayer;
class SkinItemModel;

class SkinRoot : public Component {
    COMPONENT(SkinRoot, Component)
public:
    void Init();
    void Enter();                                        // begins with the one that is worn

    // The head of a page about a character: name, stars, level, and what he is good at.
    static void ShowSkin(const Node& top, const SkinItemModel& skin);

    void OnMade() override;

private:
    void SelectSkin(SkinItemModel& skin);
    void RefreshUI();
    void UpgradeBtnCB();
    void EquipBtnCB();
    void UnlockBtnCB();

    std::vector<Ref<BaseSkinItem>> skinItems;
    Ref<SkinItemModel> selectedSkin;
    Ref<ShowPlayer> showPlayer;
};
