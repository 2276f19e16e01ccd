/*
 * Forges weapons from the HUD, for stones or for an advert, and plays the rewards. Both ways ask
 * MayForge, let the model forge first and only then play the show, so what was won doesn't depend
 * on the animation. The blow keeps its rewards in PendingForgeRewards; at its end PlayForgeRewards
 * lays them out in reused cells, and one sequence pops them up, holds them and flies them to the
 * equipment button. StopForgePresentation ends this at any stage, also when the block is disabled.
 * Refresh redraws the counters and the advert from the model.
 */
#include "game/screens/hud/ForgeBlock.h"

#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/PlayerModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"
#include "game/online/SDKManager.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/FeatureEntry.h"
#include "game/ui/UIRoot.h"
#include "game/ui/UIShaderFloatAnimator.h"

COMPONENT_TYPE(ForgeBlock)

using EngineExtension::SetActiveBetter;

namespace {
constexpr const char* Blow = "Forge_MainPanel";

// Rewards stand in rows of five above the forge, then fly to the weapons in arcs.
constexpr int Columns = 5;
// Swell is the peak of PopCurve: a cell of 144 grows to about 163.6 for a moment, and spacing by
// that width keeps a gap of 10 even then.
constexpr float Size = 144, Spacing = 10, Height = 190, Swell = 1.1363636f;
constexpr float Interval = 0.06f, ExpandDuration = 0.5f, HoldDuration = 0.4f, AdmireDuration = 0.5f, CollectDuration = 0.55f;

// Overshoots to 1.136 after a third of the time, dips to 0.818 after two thirds and settles at 1.
const Curve& PopCurve() {
    static const Curve curve{{{0, 0, 0, 0}, {1 / 3.f, Swell, 0, 0}, {2 / 3.f, 0.81818175f, 0, 0}, {1, 1, 0, 0}}};
    return curve;
}

bool IsOpen() { return DataContral::Player->Features->IsOpen(FeatureId::Forge); }
bool IsAdvertShowing() { return SDKManager::Inst() && SDKManager::Inst()->IsRewardADShowing(); }
bool IsAdvertReady() { return SDKManager::Inst() && SDKManager::Inst()->IsRewardADReady(); }
}

WeaponForgeModel& ForgeBlock::Model() const { return *DataContral::Weapon().Forge; }

void ForgeBlock::OnCreate() {
    const Node& node = GetNode();
    ForgeBuyButton = node.Get("ForgeBuy").Need<BaseBuyButton>();
    ForgeShowAnimation = node.Get("ForgeShow").Need<AnimHelper>();
    ForgeRewardItem = node.Get("ForgeShow/BaseItemUI_Mini").Need<BaseItemUI>();
    ForgeRewardItem->GetNode().SetActive(false);
    ForgeRewardList = Node::Create("ForgeRewardList", &GetNode());
    ForgeRewardList->MakeRect().SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    ForgeRewardList->SetActive(false);

    Node& advert = node.Get("ForgeAD");
    ForgeAdvertisementButton = advert.Need<ADButton>();
    ForgeAdvertisementShine = advert.Need<UIShaderFloatAnimator>();
    // Taken before the float starts; StopAdvertisementEffects puts the button back here.
    ForgeAdvertisementBasePosition = advert.GetRect()->AnchoredPosition();
    advert.SetActive(false);
    node.Get("ForgeADMask").SetActive(false);
}

void ForgeBlock::OnStart() {
    // OnEnable refreshes only from now on; before this the callbacks and listeners aren't set.
    hasStarted = true;
    ForgeBuyButton->SetCB(Bind<&ForgeBlock::ForgeBuyBtnCB>(this));
    for (const char* advert : {"ForgeAD", "ForgeADMask"})
        GetNode().Get(advert).Need<Button>().onClick.Add(Bind<&ForgeBlock::ForgeADBtnCB>(this));
    Model().StateChanged.Add(Bind<&ForgeBlock::Refresh>(this));
    constexpr std::array changes{
        Events::OnCurrencyChange, Events::OnTutorialFinish, Events::OnRewardADStateChange, Events::OnFeatureStateChanged};
    for (const Events evt : changes) EvtDispatcher::AddListener(evt, Bind<&ForgeBlock::Refresh>(this));
    Refresh();
}

void ForgeBlock::OnDisable() {
    StopForgePresentation();
    StopAdvertisementEffects();
}

void ForgeBlock::Refresh() {
    const WeaponForgeModel& model = Model();
    const Node& node = GetNode();
    const bool isOpen = IsOpen();
    for (const char* part : {"Back", "ForgeProgress"}) SetActiveBetter(node.Find(part), isOpen);
    node.Get("ForgeProgress").Need<Image>().SetFillAmount(model.Progress());
    const std::string progress = model.IsMaxRank() ? "已满级" : fmt::format("{0}/{1}", model.ForgeExp(), model.MaxForgeExp());
    node.Get("ForgeProgress/ForgeScale").Need<Label>().SetText(progress);
    const bool isFull = isOpen && model.ForgeExp() >= model.MaxForgeExp() && !model.IsMaxRank();
    SetActiveBetter(node.Find("ForgeFull"), isFull);

    const int batch = model.GetForgeBatchCount();
    SetActiveBetter(node.Find("ForgeNum"), isOpen && !isFull);
    node.Get("ForgeNum").Need<Label>().SetText(fmt::format("x{0}", batch));
    // Behind its lock it stays ready to be tapped: it tells when it opens.
    ForgeBuyButton->SetCustomState([this] { return !IsOpen() || Model().CanForge(); });
    // The whole batch is priced: at 10 stones each, a batch of 3 costs 30. A shut forge asks 0.
    ForgeBuyButton->SetConsume(CurrencyType::WeaponStone, isOpen ? float(model.ForgeConsume() * batch) : 0);
    RefreshForgeAdvertisement();
}

// ---- forging

bool ForgeBlock::IsForgeAnimationPlaying() const {
    // Three tests for three stretches: rewards waiting for the blow to end, the sequence running,
    // and the clip itself.
    return !PendingForgeRewards.empty() || ForgeRewardSequence.IsActive() || ForgeShowAnimation->IsPlaying();
}

bool ForgeBlock::MayForge() const { return !IsForgeAnimationPlaying() && !IsForgeADRequesting && !IsAdvertShowing(); }

void ForgeBlock::ForgeBuyBtnCB() {
    if (!FeatureEntry::TryEnter(UIRoot::MainPanel->GetNode(), FeatureId::Forge) || !MayForge()) return;
    std::vector<ItemDisplayInfo> rewards;
    if (Model().TryForgeBatch(rewards) && IsActive()) PlayForgeAnimation(std::move(rewards));
    Refresh();
}

void ForgeBlock::ForgeADBtnCB() {
    if (!MayForge() || !Model().CanForgeAdvertisement() || !ForgeAdvertisementButton->IsReady()) return;     // else it would never answer
    // Set before the advert is asked for: were it set afterwards, an answer given at once would
    // clear it too early, and it would then stay set and bar MayForge.
    IsForgeADRequesting = true;
    ForgeAdvertisementButton->ShowRewardAD("Forge", Bind<&ForgeBlock::OnAdvert>(this));
    RefreshForgeAdvertisement();
}

void ForgeBlock::OnAdvert(bool hasWatched) {
    IsForgeADRequesting = false;
    ItemDisplayInfo reward;
    if (hasWatched && Model().TryForgeAfterAdvertisement(reward) && IsActive()) PlayForgeAnimation({reward});
    Refresh();
}

void ForgeBlock::RefreshForgeAdvertisement() {
    // Offered decides whether the button shows, usable whether it takes a press: during a blow it
    // stays in sight but is barred.
    const bool isOffered = IsOpen() && Model().CanForgeAdvertisement(), isUsable = isOffered && MayForge();
    Node& advert = ForgeAdvertisementButton->GetNode();
    Node& mask = GetNode().Get("ForgeADMask");
    advert.Get("ADScale").Need<Label>().SetText(fmt::format("免费 {0}/{1}", Model().AdvertisementRemainingCount(), Const::ForgeADLimit));
    SetActiveBetter(&advert, isOffered);
    SetActiveBetter(&mask, isOffered);
    mask.Need<Button>().SetInteractable(isUsable && IsAdvertReady());
    if (!advert.IsActive()) return StopAdvertisementEffects();
    ForgeAdvertisementButton->SetBusinessInteractable(isUsable);
    // Refresh runs on many events, so a float already running is left alone; a new one would start
    // from wherever the button hangs at that moment.
    if (ForgeAdvertisementFloat.IsActive()) return;
    ForgeAdvertisementShine->Restart();
    ForgeAdvertisementFloat = Tweens::AnchoredMoveAxis(advert, 1, ForgeAdvertisementBasePosition.y + 8, 0.8f);
    ForgeAdvertisementFloat.SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth).SetRealTime();
}

void ForgeBlock::StopAdvertisementEffects() {
    ForgeAdvertisementFloat.Stop();
    if (!ForgeAdvertisementButton) return;
    ForgeAdvertisementButton->GetNode().GetRect()->SetAnchoredPosition(ForgeAdvertisementBasePosition);
    ForgeAdvertisementShine->Stop();
}

// ---- the blow, and the rewards that spring from it

void ForgeBlock::PlayForgeAnimation(std::vector<ItemDisplayInfo> rewards) {
    const ClipRef clip = ForgeShowAnimation->GetClip(Blow);
    // Without the clip there is no show, and nothing is left pending that would block MayForge.
    if (!clip) return;
    PendingForgeRewards = std::move(rewards);
    ForgeShowAnimation->Play(clip, Bind<&ForgeBlock::PlayForgeRewards>(this));
    RefreshForgeAdvertisement();
}

// Cells are made when first needed and kept for later shows. The index may be at most one past the
// end, so callers must go upwards from 0.
BaseItemUI& ForgeBlock::RewardCell(size_t index) {
    if (index == ForgeRewardItems.size())
        ForgeRewardItems.emplace_back(Instantiate(ForgeRewardItem->GetNode(), ForgeRewardList.Get()).Need<BaseItemUI>());
    return *ForgeRewardItems[index];
}

void ForgeBlock::PlayForgeRewards() {
    const std::vector<ItemDisplayInfo> rewards = std::exchange(PendingForgeRewards, {});
    if (rewards.empty()) return;
    // Rows are rounded up: 7 rewards make 5 columns and (7 + 4) / 5 = 2 rows; 3 rewards make one
    // row of 3 columns.
    const int count = int(rewards.size()), columns = std::min(count, Columns), rows = (count + columns - 1) / columns;
    const float scale = Size / ForgeRewardItem->GetNode().GetRect()->Size().x, pitch = Size * Swell + Spacing;

    Rect& list = *ForgeRewardList->GetRect();
    list.SetAnchoredPosition({0, (pitch * float(rows) - Spacing) / 2 + Height});
    list.SetSize({pitch * float(columns) - Spacing, pitch * float(rows) - Spacing});
    ForgeRewardList->SetActive(true);
    ForgeRewardList->SetSiblingIndex(GetNode().ChildCount());

    Sequence shown;
    bool isRare = false;
    WeaponGradeType best = WeaponGradeType::Common;
    std::vector<Vec2> places;
    for (int i = 0; i < count; i++) {
        const int row = i / columns, inRow = std::min(columns, count - row * columns);
        Node& cell = RewardCell(size_t(i)).GetNode();
        cell.SetActive(true);
        RewardCell(size_t(i)).Init(rewards[size_t(i)], false);
        // The |= doesn't cut short as || would, so ShowRays runs for each cell, after Init has
        // given it its reward.
        isRare |= RewardCell(size_t(i)).ShowRays();
        best = std::max(best, RewardCell(size_t(i)).Grade());
        // Each row is centred by its own count. Of 7 rewards the last has row 1, column 1 and
        // inRow 2, so it stands half a pitch right of the middle and half a pitch below it.
        places.push_back({pitch * (float(i % columns) - float(inRow - 1) / 2), pitch * (float(rows - 1) / 2 - float(row))});
        cell.GetRect()->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        cell.GetRect()->SetAnchoredPosition(places.back());
        cell.SetLocalScale({0, 0, 0});
        shown.Insert(Interval * float(i), Tweens::Scale(cell, scale, ExpandDuration).SetEase(PopCurve()));
    }

    AudioControl::ShowSFX(fmt::format("Forge_{0}", EnumName(best)));
    // Measured in the list's own space, so the list must already be in its place.
    const Vec3 weapons = ForgeRewardList->ToLocal(UIRoot::MainPanel->EquipBtn->GetNode().Position());
    const Vec2 end{weapons.x, weapons.y};
    const float admire = isRare && count == 1 ? AdmireDuration : 0;          // who forges many is in a hurry
    // With 7 rewards the last pop ends at 6 * 0.06 + 0.5 = 0.86 s, and the first flight leaves 0.4
    // s later, at 1.26 s. A single rare reward waits another 0.5 s.
    const float collect = shown.Duration() + HoldDuration + admire;
    for (int i = 0; i < count; i++) {
        Node& cell = RewardCell(size_t(i)).GetNode();
        const Vec2 start = places[size_t(i)];
        const float arc = (0.5f + 0.12f * float(i % 4)) * Size + 0.35f * std::fabs(end.y - start.y);
        Tween flight = Tweens::Value(0, 1, (0.9f + 0.05f * float(i % 5)) * CollectDuration, [&cell, start, end, arc, scale](float t) {
            // The factor 4t(1 - t) is 0 at both ends and 1 halfway, so arc is the greatest height
            // above the straight line.
            cell.GetRect()->SetAnchoredPosition(start + (end - start) * t + Vec2{0, 4 * arc * t * (1 - t)});
            // Full size for the first half, then a smooth shrink: at t = 0.75 late is 0.5 and half
            // the size is left, at 1 none.
            const float late = Clamp01((t - 0.5f) * 2), size = scale * (1 - late * late * (3 - 2 * late));
            cell.SetLocalScale({size, size, size});
        }, &cell);
        shown.Insert(collect + 0.015f * float(i), flight.SetEase(Ease::Linear));
    }
    ForgeRewardSequence = shown.SetRealTime().OnComplete({this, [this] {
        // Stopped first, because the advert refresh asks MayForge, which refuses while the
        // sequence is active.
        StopForgePresentation();
        RefreshForgeAdvertisement();
    }});
}

void ForgeBlock::StopForgePresentation() {
    ForgeRewardSequence.Stop();
    // Cleared before the clip is stopped, so a callback from that stop would find no rewards to
    // show.
    PendingForgeRewards.clear();
    if (ForgeShowAnimation) ForgeShowAnimation->StopAtStart();
    for (const Ref<BaseItemUI>& cell : ForgeRewardItems) if (cell) cell->GetNode().SetActive(false);
    if (ForgeRewardList) ForgeRewardList->SetActive(false);
}
