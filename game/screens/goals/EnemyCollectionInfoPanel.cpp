/*
 * Shows one foe with his drops, his kill progress and his figure on a separate stage. ShowEnemy
 * sets the foe, fills in the texts and starts a routine that puts the figure on stage, waiting for
 * its assets if need be. Progress is also refreshed by the collection event. Closing has to clear
 * the stage as well, because the figure hangs there and not under the panel.
 */
#include "game/screens/goals/EnemyCollectionInfoPanel.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/RedPointNames.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/growth/RewardBundle.h"
#include "game/screens/RewardPanel.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/RedPoint.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"
#include "game/ui/UITouchRotate.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(EnemyCollectionInfoPanel)

void EnemyCollectionInfoPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&EnemyCollectionInfoPanel::CloseBtnCB>(this));
    At<Button>("Root/RewardBG/Get").onClick.Add(Bind<&EnemyCollectionInfoPanel::GetBtnCB>(this));
    EvtDispatcher::AddListener(Events::OnEnemyCollectionChanged, Bind<&EnemyCollectionInfoPanel::RefreshProgress>(this));
}

void EnemyCollectionInfoPanel::ShowEnemy(int id) {
    const AIData* const data = FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, id);
    // Checked before anything is changed, so a refused id leaves the page as it was.
    if (!data || !DataContral::EnemyCollection().GetProgress(id).IsUnlocked())
        return Log::Error(fmt::format("怪物图鉴详情打开失败：怪物 {0} 不存在、未解锁或图鉴配置无效。", id));
    foe = data;
    At<Label>("Root/Name").SetText(data->Name);
    At<Label>("Root/InfoBG/Info").SetText(data->Info);
    At<RedPoint>("Root/RewardBG/Get/RedPoint").InitRedPoint(RedPointNames::Enemy(id));
    GetNode().Get("Root/BossTag").SetActive(data->EnemyType == BaseEnemyType::Boss);
    ShowDrops();
    RefreshProgress();
    // Ends a routine that may still be waiting for an earlier foe. It would read the new foe when
    // it woke, and two figures could end up on the stage.
    StopRoutines();
    StartRoutine(ShowOnStage());
}

void EnemyCollectionInfoPanel::ShowDrops() {
    std::vector<ItemDisplayInfo> drops;
    const auto add = [&drops](int currency, int amount) {
        // Amounts of zero leave no cell: 50 coins, 2 of the first reward and 0 of the second make
        // two cells.
        if (amount > 0) drops.push_back(RewardBundle::Display({BaseItemType::Currency, currency, amount}));
    };
    add(int(CurrencyType::Gold), foe->CoinNum);
    add(foe->RewardType1, foe->RewardNum1);
    add(foe->RewardType2, foe->RewardNum2);
    BaseItemUI::ShowList(GetNode().Get("Root/RewardItemList/BaseItemUI_Mini"), drops, true);
}

void EnemyCollectionInfoPanel::RefreshProgress() {
    // The listener is added in Init, so the event can come before a foe has been chosen.
    if (!foe) return;
    const EnemyCollectionProgress progress = DataContral::EnemyCollection().GetProgress(foe->ID);
    At<Image>("Root/RewardBG/Progress").SetFillAmount(progress.Progress);
    At<Label>("Root/RewardBG/ProgressScale").SetText(fmt::format("{0}/{1}", progress.KillCount, progress.CurrentTarget));
    At<Label>("Root/RewardBG/Get/RewardNum").SetText(EngineExtension::ToNumString(progress.CurrentReward));
    At<Button>("Root/RewardBG/Get").SetInteractable(progress.HasPendingReward());
}

// Somebody from a land that wasn't visited in this run may have to be loaded first.
Routine EnemyCollectionInfoPanel::ShowOnStage() {
    AssetPackageManager& assets = *AssetPackageManager::Inst;
    Node* const stage = FreeControl::ShowScene({"Show_Enemy"});
    const Ref<Node> place = stage ? stage->Find("Enemy") : nullptr;
    if (!place) co_return Log::Error("怪物图鉴预览失败：Show_Enemy 缺少 Enemy 挂点。");
    EngineExtension::ShowOnlyChild(stage->Get("Lands"), EnemyCollectionModel::AreaOf(foe->ID));
    // The old figure goes before any waiting, so it doesn't stand in for the new foe while his
    // assets load.
    ClearStage();
    At<UITouchRotate>("Root/Icon").SetTarget(place.Get());
    if (!assets.IsEnemyReady(foe->ID)) {                 // until then the stage is empty
        UIRoot::Add<TipPanel>().ShowNormalTip("请等待资源");
        assets.BeginPrepareEnemies({foe->ID});
        co_await Until([&] { return assets.IsEnemyReady(foe->ID); });
    }
    // Copies just the node that carries the animation controller, with what hangs under it, and
    // not the whole prototype.
    Node& source = assets.GetEnemyTemplate(foe->ID)->Prototype().GetInChildren<EnemyAnimController>()->GetNode();
    Node& body = Instantiate(source, place.Get());
    body.SetLocalPosition({});
    // ShowScale multiplies the model's own scale: 0.5 with a ShowScale of 2 gives 1.
    body.SetLocalScale(source.LocalScale() * foe->ShowScale);
    body.SetLayer(place->Layer(), true);
    body.Need<EnemyAnimController>().PlayIdleFirstFrame();
    figure = body;
    // Asked for at the end, when the new figure is already on the stage.
    FreeControl::RequestShowOutlineRefresh();
}

void EnemyCollectionInfoPanel::ClearStage() { if (figure) ::Destroy(*figure); }

void EnemyCollectionInfoPanel::GetBtnCB() {
    ItemDisplayInfo reward;
    if (foe && DataContral::EnemyCollection().TryClaimNextStage(foe->ID, reward)) UIRoot::Add<RewardPanel>().ShowReward(reward);
}

void EnemyCollectionInfoPanel::Close() {
    PopUpPanel::Close();
    // HideScene alone is not relied on to remove the figure; it is destroyed here through its Ref.
    ClearStage();
    FreeControl::HideScene();
}
