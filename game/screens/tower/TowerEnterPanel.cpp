/*
 * Runs the screen before the tower: it browses floors and boxes in a preview, sells tickets,
 * sweeps cleared floors, hands out box rewards and starts a run. The preview's Changed signal
 * drives RefreshCurrentNodeUI, while time and currency events drive RefreshTicket; both end in
 * RefreshInteractionState, which decides what can be tapped. IsIdle guards the actions that depend
 * on the preview, and isEntering blocks them while a box opens or the tower loads.
 */
#include "game/screens/tower/TowerEnterPanel.h"

#include "engine/resources/DataAsset.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/loading/EnemyTemplateCatalog.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/GameModel.h"
#include "game/core/tables/WorldRows.h"
#include "game/growth/RewardBundle.h"
#include "game/screens/RewardPanel.h"
#include "game/screens/goals/PassPanel.h"
#include "game/screens/growth/UpGradePanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/tower/TowerFloorPreview.h"
#include "game/screens/tower/TowerTicketBuyPanel.h"
#include "game/tower/TowerConfigValidator.h"
#include "game/tower/TowerModel.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/CurrencyList.h"
#include "game/ui/ImageNumList.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"
#include "game/world/pickups/CurrencyObj.h"

COMPONENT_TYPE(TowerEnterPanel)

static constexpr const char* RetryText = "重试展示";

static TowerModel& Tower() { return DataContral::Tower(); }

TowerFloorPreview& TowerEnterPanel::Preview() const { return At<TowerFloorPreview>("Root/Show"); }
// Idle means that no box is opening, no tower is loading, and the preview is set up and not
// preparing a window.
bool TowerEnterPanel::IsIdle() const { return !isEntering && Preview().IsInitialized() && !Preview().IsPreparing(); }

// ---- life

void TowerEnterPanel::OnCreate() {
    // Both captions are kept before RefreshInteractionState can replace them with the retry text,
    // so that they can be put back later.
    boxClaimText = At<Label>("Root/BoxLayer/BoxReward/Text").Text();
    enterText = At<Label>("Root/EnemyLayer/BtnList/Enter/Text").Text();
}

void TowerEnterPanel::Init() {
    BasePanel::Init();
    const auto bind = [&](const char* button, Callback<> action) { At<Button>(button).onClick.Add(std::move(action)); };
    bind("Root/Ticket/AddTicket", Bind<&TowerEnterPanel::AddTicketBtnCB>(this));
    bind("Root/TowerBattlePass", Bind<&TowerEnterPanel::OpenBattlePass>(this));
    bind("Root/EnemyLayer/BtnList/FastSweep", Bind<&TowerEnterPanel::FastSweepBtnCB>(this));
    bind("Root/EnemyLayer/BtnList/Enter", Bind<&TowerEnterPanel::EnterBtnCB>(this));
    bind("Root/BoxLayer/BoxReward", Bind<&TowerEnterPanel::BoxRewardBtnCB>(this));
    bind("Root/Other/Up/Up", Bind<&TowerEnterPanel::UpBtnCB>(this));
    bind("Root/Other/Down/Down", Bind<&TowerEnterPanel::DownBtnCB>(this));
    // Close undoes this registration for the same button.
    UIRoot::Inst()->RegisterPopupToggle(&At<Button>("Root/Progress/Box"), &At<Image>("Root/Progress/BoxRewardList"));
    At<CurrencyList>("Root/CurrencyList_Main").Init({CurrencyType::Gold, CurrencyType::Diamond});
    EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&TowerEnterPanel::RefreshTicket>(this));
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&TowerEnterPanel::OnCurrencyChange>(this));

    TowerModel::Displays won;
    // A reward left over from a run is taken here but shown at the end of Init, so that its panel
    // is added once this screen has been filled.
    Tower().TryConsumePendingReward(won);
    RefreshTicket();
    TowerFloorPreview& preview = Preview();
    if (preview.InitializePreviewWindow()) {
        // The listener is added before the first window begins, so that no change of that window
        // is missed.
        preview.Changed.Add(Bind<&TowerEnterPanel::RefreshCurrentNodeUI>(this));
        const int box = Tower().UnclaimedTowerBoxFloor();
        // A box that waits to be claimed comes before the selected floor; the second argument
        // tells whether a box or a floor is sought.
        preview.BeginPreviewWindow(preview.FindPreviewNode(box > 0 ? box : Tower().SelectedFloor(), box > 0), 1, false);
    }
    RefreshInteractionState();
    if (!won.empty()) UIRoot::Add<RewardPanel>().ShowRewards(won);
}

// Marks where the panel was opened from, which decides the return position after battle, and keeps
// the callback that Close runs.
void TowerEnterPanel::InitFromBuilding(Callback<> whenClosed) {
    openedFromBuilding = true;
    onClose = std::move(whenClosed);
}

// The player can't close the panel while a box opens or the tower loads.
void TowerEnterPanel::CloseBtnCB() { if (!isEntering) BasePanel::CloseBtnCB(); }

// Releases what the panel holds outside itself: the popup toggle, its running routines, the
// preview window and the displayed scene.
void TowerEnterPanel::Close() {
    UIRoot::Inst()->UnregisterPopupToggle(&At<Button>("Root/Progress/Box"));
    StopRoutines();
    Preview().ClearPreviewWindow();
    FreeControl::HideScene();
    BasePanel::Close();
    // The callback is moved out of the field before it is called, so it can't run twice, and it
    // comes last, when the rest is already closed.
    std::exchange(onClose, {})();
}

// ---- what it shows

void TowerEnterPanel::OnCurrencyChange(const EvtArgs& args) { if (args.Get<CurrencyType>(0) == Tower().Currency()) RefreshTicket(); }

void TowerEnterPanel::RefreshTicket() {
    const int tickets = Tower().TicketCount(), most = Tower().Data().MaxCurrencyNum;
    At<Label>("Root/Ticket/TicketScale").SetText(fmt::format("{0}/{1}", tickets, most));
    for (const char* cost : {"FastSweep/TicketScale1", "Enter/TicketScale2"})
        At<Label>(std::string("Root/EnemyLayer/BtnList/") + cost).SetText(fmt::format("{0}/1", tickets));
    constexpr int day = 86400;
    Label& time = At<Label>("Root/Ticket/TicketRefreshTime");
    time.GetNode().SetActive(tickets < most);
    // Counts down to local midnight: at 23:00 the day is 82800 seconds old, which leaves 3600. At
    // midnight itself the full 86400 are shown.
    time.SetText(DataContral::Game->HasDayEnded() ? "重启游戏" : EngineExtension::ToTimeStr(int(day - Time::SecondsOf(Time::Local()) % day)));
    RefreshInteractionState();
}

void TowerEnterPanel::RefreshProgress() {
    const bool isBoxReady = Tower().UnclaimedTowerBoxFloor() > 0;
    // The remainder is 0 just when a box has been earned, so a waiting box fills the bar instead.
    // If a box took 5 floors, 13 cleared floors would light 3 steps, and 15 with the box unclaimed
    // all 5.
    const int steps = isBoxReady ? TowerModel::FloorsPerBox : Tower().HighestClearedFloor() % TowerModel::FloorsPerBox;
    Node& list = GetNode().Get("Root/Progress/ProgressList");
    for (int i = 0; i < list.ChildCount(); i++) list.Child(i).SetActive(i < steps);
    At<Label>("Root/Progress/ProgressScale").SetText(fmt::format("{0}/{1}", steps, TowerModel::FloorsPerBox));
    GetNode().Get("Root/Progress/Box/BoxFinish").SetActive(isBoxReady);
    RefreshTowerBoxPreview();
}

// What lies in the box that is shown, else in the one that waits, else in the next.
void TowerEnterPanel::RefreshTowerBoxPreview() {
    const TowerFloorPreview::PreviewNode* const node = Preview().Current();
    // The next multiple above the cleared floors: at 5 floors per box, 13 leads to 15, and 15
    // leads on to 20.
    const int next = (Tower().HighestClearedFloor() / TowerModel::FloorsPerBox + 1) * TowerModel::FloorsPerBox;
    const int waiting = Tower().UnclaimedTowerBoxFloor();
    const int floor = node && node->isBox ? node->floor : waiting > 0 ? waiting : next;
    const std::vector<ItemDisplayInfo> rewards = RewardBundle::Displays(TowerModel::GetTowerBoxRewards(floor));
    // RefreshInteractionState reads this to decide whether the box button can be tapped, so the
    // preview has to be refreshed before it.
    hasBoxPreview = !rewards.empty();
    BaseItemUI::ShowList(GetNode().Get("Root/Progress/BoxRewardList/BaseItemUI"), rewards, true);
    // Each refresh folds the list up again; the popup toggle registered in Init belongs to it.
    GetNode().Get("Root/Progress/BoxRewardList").SetActive(false);
}

void TowerEnterPanel::RefreshCurrentNodeUI() {
    const TowerFloorPreview::PreviewNode* const node = Preview().Current();
    // Without a node the layers stay as they are and only the buttons are brought up to date.
    if (!node) return RefreshInteractionState();
    GetNode().Get("Root/EnemyLayer").SetActive(!node->isBox);
    GetNode().Get("Root/BoxLayer").SetActive(node->isBox);
    if (!node->isBox) {
        At<ImageNumList>("Root/EnemyLayer/TowerLayer").SetNumber(node->floor);
        const std::vector<ItemDisplayInfo> rewards = RewardBundle::Displays(TowerModel::GetFloorRewards(node->floor));
        BaseItemUI::ShowList(GetNode().Get("Root/EnemyLayer/LayerReward/BaseItemUI"), rewards, true);
    }
    RefreshProgress();
    RefreshInteractionState();
}

// Sets all buttons from the present state instead of changing them one by one, so it can be called
// after any step, in any order.
void TowerEnterPanel::RefreshInteractionState() {
    const TowerFloorPreview& preview = Preview();
    if (preview.IsReady() && preview.IsPreparing()) return;                  // it moves by a storey: no button blinks meanwhile
    const TowerFloorPreview::PreviewNode* const node = preview.Current();
    const bool isIdle = IsIdle() && node, hasFailed = preview.HasFailed(), isBox = node && node->isBox;
    const int waiting = Tower().UnclaimedTowerBoxFloor(), selected = Tower().SelectedFloor();
    // Every button passed through here also needs an idle panel and a current node, whatever its
    // own condition says.
    const auto allow = [&](const char* button, bool may) { At<Button>(button).SetInteractable(isIdle && may); };
    allow("Root/TowerBattlePass", true);
    allow("Root/Progress/Box", hasBoxPreview);

    // A waiting box hides the floor buttons until it is claimed. A failed preview brings them
    // back, because Enter then serves as the retry button.
    GetNode().Get("Root/EnemyLayer/BtnList").SetActive(node && (waiting == 0 || hasFailed));
    GetNode().Get("Root/EnemyLayer/BtnList/FastSweep").SetActive(!hasFailed && Tower().HighestClearedFloor() >= selected);
    allow("Root/EnemyLayer/BtnList/FastSweep", Tower().CanRequestSweep(selected));
    allow("Root/EnemyLayer/BtnList/Enter", hasFailed || Tower().CanRequestChallenge(selected));
    At<Label>("Root/EnemyLayer/BtnList/Enter/Text").SetText(hasFailed ? RetryText : enterText);

    const bool canGoUp = preview.CanBrowseNode(preview.CurrentNode() + 1);
    allow("Root/Other/Up/Up", canGoUp);
    allow("Root/Other/Down/Down", preview.CanBrowseNode(preview.CurrentNode() - 1));
    // The lock means that the way up is closed, not that the panel is busy, so it shows only when
    // idle.
    GetNode().Get("Root/Other/Up/UpLock").SetActive(isIdle && !canGoUp);

    const bool isClaimed = isBox && Tower().HasReceivedBossReward(node->floor);
    // Only the box that the model names as waiting can be claimed; after a failure the same button
    // retries the preview.
    allow("Root/BoxLayer/BoxReward", hasFailed || (isBox && node->floor == waiting));
    At<Label>("Root/BoxLayer/BoxReward/Text").SetText(hasFailed ? RetryText : isClaimed ? "已领取" : boxClaimText);
}

// ---- buttons

void TowerEnterPanel::AddTicketBtnCB() { UIRoot::Add<TowerTicketBuyPanel>(); }
void TowerEnterPanel::OpenBattlePass() { if (IsIdle() && Tower().IsOpen()) UIRoot::Add<TowerBattlePassPanel>(); }

// Goes one node up for 1 or down for -1, and does nothing when the panel is busy or that node
// can't be browsed.
void TowerEnterPanel::TryMovePreview(int direction) {
    TowerFloorPreview& preview = Preview();
    if (IsIdle() && preview.CanBrowseNode(preview.CurrentNode() + direction))
        preview.BeginPreviewWindow(preview.CurrentNode() + direction, direction, true);
}

void TowerEnterPanel::FastSweepBtnCB() {
    const int floor = Tower().SelectedFloor();
    if (!IsIdle() || !Tower().CanRequestSweep(floor)) return;
    // A floor that may be swept but lacks a ticket leads to the ticket purchase instead.
    if (Tower().TicketCount() < 1) return AddTicketBtnCB();
    std::vector<ItemDisplayInfo> rewards;
    const bool isDone = Tower().TrySweepFloor(floor, rewards);
    RefreshInteractionState();                           // while it was paid nothing could be asked for
    if (isDone) UIRoot::Add<RewardPanel>().ShowRewards(rewards);
}

void TowerEnterPanel::BoxRewardBtnCB() {
    if (!IsIdle()) return;
    if (Preview().HasFailed()) return Preview().RetryPreviewWindow();
    std::vector<ItemDisplayInfo> rewards;
    if (!Tower().TryClaimTowerBoxReward(rewards)) return;
    // The claim has already succeeded here; the routine only shows it. The rewards move into the
    // routine by value, because this function returns before they are shown.
    StartRoutine(FocusNextNodeAfterReward(std::move(rewards)));
}

// The box opens and shows what was in it. Then it goes on to the floor above, or to the next box that waits.
Routine TowerEnterPanel::FocusNextNodeAfterReward(std::vector<ItemDisplayInfo> rewards) {
    constexpr double opening = 0.8;                      // seconds
    // Set for the length of the opening, so that neither another action nor the close button cuts
    // in.
    isEntering = true;
    Preview().OpenBox();
    RefreshProgress();
    RefreshInteractionState();
    co_await RealSeconds(opening);
    // Has to be cleared before the move at the end, since TryMovePreview does nothing while the
    // panel isn't idle.
    isEntering = false;
    RefreshInteractionState();
    UIRoot::Add<RewardPanel>().ShowRewards(rewards);
    // The preview stays on the opened box until the player has closed the reward panel.
    co_await Until([] { return !UIRoot::Get<RewardPanel>(); });
    const int next = Tower().UnclaimedTowerBoxFloor();
    // Another waiting box is jumped to directly, however many nodes away; otherwise the preview
    // moves up by one.
    if (next > 0) Preview().BeginPreviewWindow(Preview().FindPreviewNode(next, true), 1, false);
    else TryMovePreview(1);
}

// ---- into the tower

void TowerEnterPanel::EnterBtnCB() {
    // The checks run from cheap to costly, and the run begins only after the floor's configuration
    // has passed, so a floor that fails starts nothing.
    if (!IsIdle()) return;
    if (Preview().HasFailed()) return Preview().RetryPreviewWindow();
    const int floor = Tower().SelectedFloor();
    if (!Tower().CanRequestChallenge(floor) || FreeControl::Inst()->Player->IsDeath) return;
    if (Tower().TicketCount() < 1) return AddTicketBtnCB();
    TowerRuntimeFloorConfig config;
    std::string error;
    const auto catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
    if (!TowerConfigValidator::TryValidateStatic(floor, catalog.get(), config, error)) return;
    // The return position is read here, while the player still stands in the old scene;
    // EnterTowerScene makes him leave it.
    if (Tower().TryBeginTicketRun(floor, GetBattleReturnPosition())) EnterTowerScene();
}

Vec3 TowerEnterPanel::GetBattleReturnPosition() const {
    // Opened from the building, the player comes back to a fixed place, otherwise to where he
    // stands now.
    return openedFromBuilding ? TowerReturnPosition : FreeControl::Inst()->Player->Pos();
}

void TowerEnterPanel::EnterTowerScene() {
    isEntering = true;
    UIRoot::Close<UpGradePanel>();                       // the hero may walk here while it is open
    CurrencyObj::RecycleSceneCurrency();
    FreeControl::Inst()->Player->Leave();
    if (UIRoot::MainPanel) UIRoot::MainPanel->Hide();
    // Nothing after this line touches a member of the panel, only statics and a lambda without
    // captures, because the panel is closed by then.
    UIRoot::Close<TowerEnterPanel>();
    try {
        SceneControl::LoadScene(SceneType::TowerScene, true);
    } catch (const std::exception& error) {
        Log::Exception("TowerEnterPanel", error);
        // The run that was begun is cleared before the main scene loads, so the reopened panel
        // doesn't start with a run still active.
        Tower().ClearActiveRun();
        SceneControl::LoadScene(SceneType::MainScene, true, [] { UIRoot::Add<TowerEnterPanel>(); });
    }
}
