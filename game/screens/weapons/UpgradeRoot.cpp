/*
 * Draws the forge's rank, progress, price and odds, and raises the rank on a tap. Init sets the
 * model before the first RefreshUI, which reads it without a test, and StateChanged brings on the
 * later ones.
 */
#include "game/screens/weapons/UpgradeRoot.h"

#include "engine/animation/Animation.h"
#include "engine/ui/Graphics.h"
#include "game/core/AudioControl.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/ui/BaseBuyButton.h"

COMPONENT_TYPE(UpgradeRoot)

using EngineExtension::SetActiveBetter;

static constexpr const char* UpgradeAnimationName = "UpgradeRoot";

void UpgradeRoot::OnMade() { BuyButton = GetNode().Get("BaseBuyButton").Need<BaseBuyButton>(); }

void UpgradeRoot::Init(WeaponForgeModel& model) {
    Model = model;
    BuyButton->SetCustomState([forge = Model] { return forge->CanUpgrade(); });
    BuyButton->SetCB(Bind<&UpgradeRoot::BaseBuyButtonBtnCB>(this));
    model.StateChanged.Add(Bind<&UpgradeRoot::RefreshUI>(this));
    RefreshUI();
}

void UpgradeRoot::RefreshUI() {
    const Node& node = GetNode();
    const WeaponForgeModel& forge = *Model;
    const bool isFull = forge.Progress() == 1, isLast = forge.IsMaxRank();
    node.Get("Rank").Need<Label>().SetText(fmt::format("等级{0}", forge.ShowRank()));
    SetActiveBetter(node.Find("ProgressBG"), !isLast);   // the last rank is never full
    node.Get("ProgressBG/Progress").Need<Image>().SetFillAmount(forge.Progress());
    node.Get("ProgressBG/ProgressScale").Need<Label>().SetText(
        fmt::format("制造：<color={0}>{1}</color>/{2}", isFull ? "#516e26" : "#8c3422", forge.ForgeExp(), forge.MaxForgeExp()));
    // The lock stands for a forge that still has to be filled; at the last rank it goes along with
    // the button and the progress.
    SetActiveBetter(node.Find("Lock"), !isFull && !isLast);
    SetActiveBetter(&BuyButton->GetNode(), !isLast);
    BuyButton->SetConsume({forge.UpgradeConsumeTypes(), forge.UpgradeConsumeNums()});
    RefreshOdds();
}

void UpgradeRoot::RefreshOdds() {
    // Both lists and the names are read with one index, so next and ProbabilityItemNames must be
    // at least as long as now.
    const auto now = Model->CurrentProbabilityValues(), next = Model->NextProbabilityValues();
    // Odds are fractions: 0.25 becomes 25 before it is rounded.
    const auto percent = [](float odds) { return fmt::format("{0}%", EngineExtension::NumRound(odds * 100)); };
    for (size_t i = 0; i < now.size(); i++) {
        // Rows are numbered from 1, the odds from 0.
        const Node& row = GetNode().Get(fmt::format("ProbabilityItemList/ProbabilityItem_{0}", i + 1));
        row.Get("Name").Need<Label>().SetText(WeaponForgeModel::ProbabilityItemNames[i]);
        row.Get("CurrentValue").Need<Label>().SetText(percent(now[i]));
        row.Get("NextValue").Need<Label>().SetText(percent(next[i]));
    }
}

void UpgradeRoot::BaseBuyButtonBtnCB() {
    // Upgrade gives no answer here, so the rank before and after tells whether it worked. If 3 is
    // still 3, there is neither sound nor clip.
    const int before = Model->Rank();
    Model->Upgrade();
    if (Model->Rank() == before) return;
    AudioControl::ShowSFX("武器升级时");
    AnimationPlayer& player = GetNode().Need<AnimationPlayer>();
    // Ends a clip still running from the last upgrade before it is played for this one.
    player.Stop();
    player.Play(UpgradeAnimationName);
}
