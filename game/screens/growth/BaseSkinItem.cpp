/*
 * Draws a character's cell and passes a tap on to the callback given in Init. Init has to come
 * before RefreshUI, which uses the model unchecked, while a tap without a model does nothing.
 * Selection isn't part of the model, so RefreshUI leaves it alone and the owner sets it through
 * SetSelected.
 */
#include "game/screens/growth/BaseSkinItem.h"

#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/growth/SkinItemModel.h"

COMPONENT_TYPE(BaseSkinItem)

void BaseSkinItem::OnMade() { GetNode().Need<Button>().onClick.Add(Bind<&BaseSkinItem::BtnCB>(this)); }

void BaseSkinItem::Init(SkinItemModel& skin, Callback<SkinItemModel&> selected) {
    model = skin;
    onSelected = std::move(selected);
    RefreshUI();
}

void BaseSkinItem::RefreshUI() {
    const Node& node = GetNode();
    const bool isUnlocked = model->IsUnlocked();
    EngineExtension::ShowOnlyChild(node.Get("TypeColorList"), int(model->Data().SkinGrade));
    Image& icon = node.Get("ItemIcon").Need<Image>();
    icon.SetPicture(model->Icon());
    // The tint is set both ways, so a cell reused for an unlocked character loses its grey.
    icon.colour = isUnlocked ? Colour{1, 1, 1, 1} : Colour{0.5f, 0.5f, 0.5f, 1};
    node.Get("Lv").Need<Label>().SetText("Lv." + std::to_string(model->DisplayLevel()));
    node.Get("Lv").SetActive(isUnlocked);
    node.Get("Lock").SetActive(!isUnlocked);
    node.Get("Equip").SetActive(model->IsEquipped());
}

void BaseSkinItem::SetSelected(bool isSelected) { GetNode().Get("Select").SetActive(isSelected); }
