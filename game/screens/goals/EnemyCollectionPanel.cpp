/*
 * Builds the book of foes, grouped by area, and offers all waiting rewards in one claim. The list
 * is built once in Init. After that the collection event refreshes the cells in place, along with
 * the total on the button.
 */
#include "game/screens/goals/EnemyCollectionPanel.h"

#include "engine/object/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/screens/RewardPanel.h"
#include "game/screens/goals/EnemyCollectionItem.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(EnemyCollectionPanel)

void EnemyCollectionPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&EnemyCollectionPanel::CloseBtnCB>(this));
    At<Button>("Root/Get").onClick.Add(Bind<&EnemyCollectionPanel::GetBtnCB>(this));
    EvtDispatcher::AddListener(Events::OnEnemyCollectionChanged, Bind<&EnemyCollectionPanel::OnCollectionChanged>(this));
    BuildCollectionList();
    RefreshReward();
}

void EnemyCollectionPanel::BuildCollectionList() {
    Node& content = GetNode().Get("Root/Scroll View/Viewport/Content");
    Node &firstTitle = content.Get("MapTitle"), &firstList = content.Get("MapEnemyList");
    // The title and list from the scene serve as patterns and stay hidden, so an invalid book
    // leaves the page blank.
    firstTitle.SetActive(false);
    firstList.SetActive(false);
    const EnemyCollectionModel& book = DataContral::EnemyCollection();
    if (!book.IsValid()) return;
    for (const AreaData& area : DataContral::ExcleData().m_AreaData) {
        std::vector<const AIData*> foes;
        // Areas follow their table and foes keep the book's order within them. With foes in areas
        // 1, 1 and 3, area 2 gets no title.
        for (const AIData* foe : book.Enemies()) if (EnemyCollectionModel::AreaOf(foe->ID) == area.Index) foes.push_back(foe);
        if (foes.empty()) continue;
        // Each title is added right before its list, so the pairs stay together in the content.
        Node &title = Instantiate(firstTitle, &content), &list = Instantiate(firstList, &content);
        title.SetActive(true);
        list.SetActive(true);
        title.Get("MapName").Need<Label>().SetText(area.Name);
        const std::vector<Node*> cells = EngineExtension::CloneRows(list.Get("EnemyCollectionItem"), int(foes.size()));
        for (size_t i = 0; i < cells.size(); i++) cells[i]->Need<EnemyCollectionItem>().Init(*foes[i]);
    }
}

void EnemyCollectionPanel::OnCollectionChanged() {
    // The pattern list holds a cell that was never given a foe, and Refresh would read a null
    // pointer there, so this search must leave it out.
    for (EnemyCollectionItem* cell : GetNode().GetAllInChildren<EnemyCollectionItem>(false)) cell->Refresh();
    RefreshReward();
}

void EnemyCollectionPanel::RefreshReward() {
    const int diamonds = DataContral::EnemyCollection().GetTotalPendingDiamond();
    At<Label>("Root/Get/RewardNum").SetText(EngineExtension::ToNumString(diamonds));
    // With nothing to collect the button still shows its 0 but can't be tapped.
    At<Button>("Root/Get").SetInteractable(diamonds > 0);
}

void EnemyCollectionPanel::GetBtnCB() {
    ItemDisplayInfo reward;
    // Everything claimed comes back as a single reward, so the panel shows one cell however many
    // foes paid into it.
    if (DataContral::EnemyCollection().TryClaimAll(reward)) UIRoot::Add<RewardPanel>().ShowReward(reward);
}
