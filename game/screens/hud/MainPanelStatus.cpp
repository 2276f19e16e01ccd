// What the HUD shows of the hero: his level, wounds and purse, and where he should go.
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/OtherModel.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/goals/TutorialManager.h"
#include "game/growth/ExpItemModel.h"
#include "game/screens/hud/AutoAttackUI.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/CurrencyFlyEffect.h"
#include "game/ui/CurrencyTip.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

using EngineExtension::SetActiveBetter;
using EngineExtension::ToNumString;

static MainPlayer* Hero() { return FreeControl::Inst() ? FreeControl::Inst()->Player.Get() : nullptr; }

void MainPanel::InitStatus() {
    Middle = GetNode().Get("Root/Middle");
    Error = GetNode().Get("Root/Error");
    HP = Middle->Get("HP");
    HPProgress = At<Image>("Root/Middle/HP/HPProgress");
    HPSlowProgress = At<Image>("Root/Middle/HP/HPSlowProgress");
    HPFull = At<Image>("Root/Middle/HP/HPFull");
    HPScale = At<Label>("Root/Middle/HP/HPScale");
    CapacityProgress = At<Image>("Root/Middle/CapacityInfo/CapacityProgress");
    CapacityFull = At<Image>("Root/Middle/CapacityInfo/CapacityFull");
    CapacityInfo = At<Label>("Root/Middle/CapacityInfo/CapacityInfo");
    CurrencyTip = At<::CurrencyTip>("Root/Middle/CurrencyTip");
    AutoAttackUI = At<::AutoAttackUI>("Root/Middle/AutoAttackShow");
    InfoTip = At<Label>("Root/Middle/InfoTip");
    InfoTipBaseScale = InfoTip->GetNode().LocalScale();
    CurrencyTipPlace = CurrencyTip->GetNode().GetRect()->AnchoredPosition();
    Error->SetActive(false);
    RefreshAutoAttackState(false);
    RefreshAutoAttackAbilityState();
    DataContral::CurrentWorld().TempAbilities->StateChanged.Add(Bind<&MainPanel::RefreshAutoAttackAbilityState>(this));
}

// ---- level

void MainPanel::RefreshExp() {
    const ExpItemModel& exp = DataContral::EXP();
    At<Label>("CurrencyBar/Exp/ExpLV").SetText(std::to_string(exp.Rank() + 1));
    At<Label>("CurrencyBar/Exp/ExpScale").SetText(exp.ScaleStr());
    At<Image>("CurrencyBar/Exp/ExpProgress").SetFillAmount(exp.Progress());
}

void MainPanel::AddExp(int64_t num) {
    DataContral::EXP().AddExp(num);
    ShowExp();
}

void MainPanel::ShowExp() {
    if (FreeControl* const scene = FreeControl::Inst()) scene->OnPlayerExpUP();
    RefreshExp();
}

void MainPanel::PlayExp(Vec3 startUIPos) {
    if (GetNode().IsActive()) CurrencyFlyEffect::Play(Sprite::Find("exp"), startUIPos, &GetNode().Get("CurrencyBar/Exp"), {}, 15);
}

// ---- hit points

void MainPanel::StopHPSlowProgress(bool complete) { HPSlowProgressTween.Stop(complete); }

void MainPanel::RefreshHP(float current, float max) {
    StopHPSlowProgress(false);
    SetActiveBetter(HP, current != max && current != 0);
    const float share = max > 0 ? current / max : 0;
    HPProgress->SetFillAmount(share);
    HPScale->SetText(fmt::format("{0}/{1}", int(current), int(max)));
    SetActiveBetter(&HPFull->GetNode(), share == 1);
    if (HP->IsActive() && share < HPSlowProgress->FillAmount())
        HPSlowProgressTween = Tweens::Fill(HPSlowProgress->GetNode(), share, 0.5f).SetEase(Ease::Linear);
    else HPSlowProgress->SetFillAmount(share);
}

void MainPanel::ShowHurt() {
    if (Error->IsActive()) return;
    Error->Need<Image>().colour.a = 0;
    Error->SetActive(true);
    Tweens::Fade(*Error, 1, 0.3f).SetEase(Ease::Linear).SetLoops(2, Loop::BackAndForth).OnComplete(Bind<&MainPanel::HideHurt>(this));
}

void MainPanel::HideHurt() { Error->SetActive(false); }

// ---- purse

void MainPanel::RequestCapacityRefresh(const Resources& resources) {
    pendingCapacityResources = resources;
    capacityRefreshPending = true;
}

void MainPanel::OnFrameEnd() { if (std::exchange(capacityRefreshPending, false)) RefreshCapacity(pendingCapacityResources); }

void MainPanel::RefreshCapacity(const Resources& resources) {
    RefreshInfoTip();
    const MainPlayer* const hero = Hero();
    if (!hero) return;
    CapacityInfo->SetText("钱袋 " + ToNumString(hero->ResourcesWeight()) + "/" + ToNumString(hero->Capacity));
    CurrencyTip->RefreshData(resources);
    capacityShare = hero->Capacity > 0 ? float(hero->ResourcesWeight()) / float(hero->Capacity) : 1;
    Tweens::StopAll(CapacityProgress->GetNode());
    const Callback<> filled = Bind<&MainPanel::ShowWhetherFull>(this);
    Tweens::Fill(CapacityProgress->GetNode(), capacityShare, 0.1f).SetEase(Ease::Linear).OnComplete(filled);
}

void MainPanel::ShowWhetherFull() { SetActiveBetter(&CapacityFull->GetNode(), capacityShare >= 1); }

void MainPanel::ShowFullTip() {
    constexpr double cooldown = 2;                       // seconds of real time
    if (Time::RealNow() < NextFullTipTime) return;
    NextFullTipTime = Time::RealNow() + cooldown;
    UIRoot::Add<TipPanel>().ShowNormalTip("钱袋已满");
}

// ---- where to go

void MainPanel::RefreshInfoTip() {
    const MainPlayer* const hero = Hero();
    const bool hasBox = hero && hero->HasSceneBox(), isFull = hero && hero->IsFull();
    const bool mustGoHome = hasBox || (isFull && !TutorialManager::IsMainlineCompleted());
    InfoTip->SetText(hasBox ? "前往鉴宝阁鉴宝" : mustGoHome ? "前往神龛兑换铜钱" : "");
    SetActiveBetter(&InfoTip->GetNode(), mustGoHome);
    const float height = mustGoHome ? InfoTip->GetNode().GetRect()->Size().y : 0;
    CurrencyTip->GetNode().GetRect()->SetAnchoredPosition(CurrencyTipPlace + Vec2{0, height});               // makes room for it
    if (!mustGoHome || !IsActive()) return StopInfoTip();
    if (InfoTipTween.IsActive()) return;
    Node& tip = InfoTip->GetNode();
    tip.SetLocalScale(InfoTipBaseScale * 0.75f);
    InfoTipTween = Tweens::Scale(tip, InfoTipBaseScale, 0.4f).SetEase(Ease::OutBack).SetLoops(-1, Loop::BackAndForth).SetRealTime();
}

void MainPanel::StopInfoTip() {
    InfoTipTween.Stop();
    if (InfoTip) InfoTip->GetNode().SetLocalScale(InfoTipBaseScale);
}

// ---- auto-attack

void MainPanel::RefreshAutoAttackState(bool isAutoAttacking) { AutoAttackUI->SetState(isAutoAttacking); }

void MainPanel::RefreshAutoAttackAbilityState() {
    const bool isActive = DataContral::CurrentWorld().Other->IsAutoAttackActive();
    SetActiveBetter(Middle->Find("OtherBtns/AutoAttack/Active"), isActive);
    SetActiveBetter(Middle->Find("OtherBtns/AutoAttack/UnActive"), !isActive);
}
