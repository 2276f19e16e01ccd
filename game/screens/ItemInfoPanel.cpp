/*
 * Looks up a skin shard or a currency and writes its name, its use and the owned amount into a
 * popup. Fill answers false for other kinds of item, for an unknown id or when the item picture
 * can't be set up; Init then closes the panel.
 */
#include "game/screens/ItemInfoPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/WorldModel.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(ItemInfoPanel)

using EngineExtension::ToNumString;

void ItemInfoPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&ItemInfoPanel::CloseBtnCB>(this));
}

void ItemInfoPanel::Init(const ItemDisplayInfo& info) { if (!Fill(info)) CloseBtnCB(); }

bool ItemInfoPanel::Fill(const ItemDisplayInfo& info) {
    if (info.ItemType == BaseItemType::SkinShard) {
        const SkinItemModel* const skin = DataContral::Skin().GetItem(info.ItemID);
        if (!skin) return false;
        Write("皮肤碎片", "用于解锁和升星皮肤。", ToNumString(skin->CardCount()));
    } else if (info.ItemType == BaseItemType::Currency) {
        // The cast takes any number; whether such a currency exists is decided by the config
        // lookup below.
        const CurrencyType type{info.ItemID};
        const CurrencyConfig* const currency = DataContral::Config().GetCurrencyConfig(type);
        if (!currency) return false;
        Write(currency->Name, currency->Description, ToNumString(DataContral::CurrentWorld().GetCurrency(type)));
    } else return false;
    // The amount is left empty, as the owned number has its own label. The texts are already
    // written when this fails, but the panel closes then.
    return At<BaseItemUI>("Root/BaseItemUI").Init({info.ItemType, info.ItemID, ""}, false);
}

void ItemInfoPanel::Write(const std::string& name, const std::string& description, const std::string& owned) {
    At<Label>("Root/Name").SetText(name);
    At<Label>("Root/Info").SetText(description);
    At<Label>("Root/OwnNum").SetText("拥有数量：" + owned);
}
