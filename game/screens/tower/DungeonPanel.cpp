/*
 * Shows the dungeons of the current world as a list and leads from a tapped entry to that
 * dungeon's own panel. DungeonPanel pairs the cells under the scroll content with the models by
 * index, and each DungeonItem fills itself once from its model.
 */
#include "game/screens/tower/DungeonPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/tower/DungeonModel.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(DungeonPanel)
COMPONENT_TYPE(DungeonItem)

void DungeonPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&DungeonPanel::CloseBtnCB>(this));
    const auto cells = EngineExtension::GetListFormChild<DungeonItem>(GetNode().Get("Root/Scroll View/Viewport/Content"));
    const std::vector<DungeonModel*>& places = DataContral::CurrentWorld().Dungeons;
    const size_t rows = DataContral::ExcleData().m_DungeonData.size();
    // A mismatch in either count is only logged, and the list is still filled as far as cells and
    // models pair up.
    if (rows != places.size())
        Log::Error(fmt::format("副本模型数量不一致：DungeonData 配置了 {0} 个副本，WorldModel 提供了 {1} 个副本模型。", rows, places.size()));
    if (cells.size() != places.size())
        Log::Error(fmt::format("副本入口数量不一致：DungeonPanel 配置了 {0} 个 DungeonItem，WorldModel 提供了 {1} 个副本模型。", cells.size(), places.size()));
    // Cells beyond the last model get null and hide: with 5 cells and 3 models, cells 3 and 4
    // disappear.
    for (size_t i = 0; i < cells.size(); i++) cells[i]->Init(i < places.size() ? places[i] : nullptr);
}

void DungeonItem::OnMade() { GetNode().Need<Button>().onClick.Add(Bind<&DungeonItem::BtnCB>(this)); }

void DungeonItem::Init(DungeonModel* place) {
    model = place;
    GetNode().SetActive(place);
    if (!place) return;
    const auto write = [&](const char* part, const std::string& text) { GetNode().Get(part).Need<Label>().SetText(text); };
    write("Name", place->Data().Name);
    write("MaxInfo", place->ProgressText());
    write("CurrencyNum", std::to_string(place->CurrentCurrencyNum()));
    GetNode().Get("CurrencyIcon").Need<Image>().SetPicture(DataContral::Config().GetCurrencyIcon(place->Currency()));
    GetNode().Need<Button>().SetInteractable(place->IsOpen());

    const std::vector<ItemDisplayInfo> rewards = place->ShowRewards();
    GetNode().Get("ShowReward").SetActive(!rewards.empty());
    BaseItemUI::ShowList(GetNode().Get("ShowReward/BaseItemUI"), rewards, false);
}

void DungeonItem::BtnCB() {
    // IsOpen is asked again because the button's state was set in Init and the place may have
    // closed since.
    if (!model || !model->IsOpen()) return;
    // The name is a local copy, so it stays valid after the list that holds this item is closed.
    const std::string panel = model->EntryPanel();
    if (panel.empty()) return Log::Error("副本入口未实现：" + model->Data().Name + "。");
    UIRoot::Close<DungeonPanel>();
    UIRoot::Add(panel);
}
