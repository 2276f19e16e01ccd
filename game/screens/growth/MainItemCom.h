// One upgrade: what it gives now and after the next level, and what that costs. A tap on the row pays as well as its button.
#pragma once

#include "engine/object/Node.h"

class ADButton;
class BaseBuyButton;
class BaseItemModel;
class Button;

class MainItemCom : public Component {
    COMPONENT(MainItemCom, Component)
public:
    void Init(BaseItemModel& itemModel);                 // once
    int ItemId() const;
    Button& PayButton() const;
    bool ShowAD() const;                                 // a level may be had for an advert

    // The rows of a list, one for each upgrade.
    static void Fill(Node& firstRow, const std::vector<std::unique_ptr<BaseItemModel>>& items);

    void OnMade() override;

private:
    void RefreshUI();
    void BtnCB() { AddLV(true); }
    void ADButtonBtnCB();
    void OnAdvert(bool hasWatched);
    void AddLV(bool ifConsume);

    Ref<BaseItemModel> ItemModel;
    Ref<BaseBuyButton> Show;
    Ref<::ADButton> ADButton;
};
