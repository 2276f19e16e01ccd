// The cell of an item: frame of its grade, icon, amount. A tap may tell more about it.
#pragma once

#include "engine/object/Component.h"
#include "game/core/ItemDisplayInfo.h"

class Button;
class Image;
class Label;
class Sprite;

class BaseItemUI : public Component {
    COMPONENT(BaseItemUI, Component)
public:
    // False, with a log line, when there is no such thing to show; it then keeps its looks and answers no taps.
    bool Init(const ItemDisplayInfo& info, bool detailEnabled);
    // A row of cells, one for each: the first one and as many copies as it takes.
    static void ShowList(Node& firstCell, const std::vector<ItemDisplayInfo>& items, bool detailEnabled);
    WeaponGradeType Grade() const { return grade; }
    bool ShowRays();                                     // in the colour of its grade, from blue on; a small cell has them
    static bool TryResolveDisplay(const ItemDisplayInfo& info, std::shared_ptr<const Sprite>& icon, WeaponGradeType& grade);

    void OnMade() override;

private:
    void BtnCB();

    Ref<Button> Btn;
    Ref<Node> TypeColorList;                             // a frame for each grade
    Ref<Image> ItemIcon;
    Ref<Label> Num;
    ItemDisplayInfo displayInfo;
    bool enableDetail = false;
    WeaponGradeType grade = WeaponGradeType::Common;
};
