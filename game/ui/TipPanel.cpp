/*
 * Takes an idle copy of one of three pattern nodes for a notice, or makes a new one, and runs a
 * fade and a rise on it. Both Show methods go through CreateTip, fill in the texts and end in
 * PlayTip, which enters the tip in ActiveTips and restarts the one close timer. So the panel
 * closes TipDuration seconds after the latest tip began, and its copies wait hidden for the next
 * use.
 */
#include "game/ui/TipPanel.h"

#include "engine/object/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "game/core/NumberTexts.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(TipPanel)

using EngineExtension::ToNumString;

void TipPanel::OnCreate() {
    Node& base = GetNode().Get("Base");
    TipList = GetNode().Get("TipList");
    NormalTip.source = base.Get("NormalTip");
    PowerUpTip.source = base.Get("PowerUpTip");
    PowerDownTip.source = base.Get("PowerDownTip");
    base.SetActive(false);
}

void TipPanel::ShowNormalTip(const std::string& content) {
    Node& tip = CreateTip(NormalTip);
    tip.Get("Text (Label)").Need<Label>().SetText(content);
    PlayTip(tip, TipBaseY);
}

void TipPanel::ShowPowerChange(float oldPower, float newPower) {
    // A power note still in ActiveTips is replaced by one that goes on from its height and its
    // starting power. With 100 to 150 and then 150 to 130, PowerBefore stays 100, so the second
    // note shows 130 and a gain of 30.
    const auto running = std::ranges::find(ActiveTips, PowerTip, &std::pair<Ref<Node>, Sequence>::first);
    const bool countsOn = running != ActiveTips.end();
    const float y = countsOn ? PowerTip->GetRect()->AnchoredPosition().y : PowerBaseY;
    if (countsOn) {
        // Stop must come before EndTip, which erases the entry that running points to.
        running->second.Stop();
        EndTip(PowerTip);
    } else PowerBefore = oldPower;
    const float difference = newPower - PowerBefore;
    if (difference == 0) {
        // Changes that cancel out show no note and start no timer. If other tips still stand,
        // theirs closes the panel.
        if (ActiveTips.empty()) CloseBtnCB();
        return;
    }
    Node& tip = CreateTip(difference > 0 ? PowerUpTip : PowerDownTip);
    tip.Get("Power").Need<Label>().SetText(ToNumString(newPower));
    tip.Get("Power/ChangePower").Need<Label>().SetText(ToNumString(std::max(std::fabs(difference), 1.f)));
    tip.GetRect()->SetAnchoredPosition({0, y});
    tip.Need<CanvasGroup>().alpha = countsOn ? 1 : 0;
    PlayTip(tip, PowerBaseY);
    PowerTip = tip;
}

Node& TipPanel::CreateTip(Kind& kind) {
    const auto idle = std::ranges::find_if(kind.tips, [](const Ref<Node>& each) { return !each->IsActiveSelf(); });
    Node& tip = idle != kind.tips.end() ? **idle : Instantiate(*kind.source, TipList.Get());
    if (idle == kind.tips.end()) kind.tips.emplace_back(tip);
    tip.SetActive(false);
    tip.GetRect()->SetAnchoredPosition({0, TipBaseY});
    tip.GetOrAdd<CanvasGroup>().alpha = 0;
    tip.SetSiblingIndex(TipList->ChildCount());
    return tip;
}

void TipPanel::PlayTip(Node& tip, float baseY) {
    tip.SetActive(true);
    Sequence life;
    life.Insert(0, Tweens::Fade(tip, 1, 1).SetEase(Ease::Linear));
    life.Insert(0, Tweens::AnchoredMoveAxis(tip, 1, baseY + TipRiseDistance, TipDuration).SetEase(Ease::OutQuart));
    // Begins at 1.6 seconds, so the tip is gone just as its rise ends at 2.
    life.Insert(TipDuration - 0.4f, Tweens::Fade(tip, 0, 0.4f).SetEase(Ease::Linear));
    life.SetRealTime().OnComplete({this, [this, shown = Ref<Node>(tip)] { EndTip(shown); }});
    ActiveTips.emplace_back(tip, life);
    CloseRoutine.Stop();
    CloseRoutine = StartRoutine(CloseAfterDelay());
}

void TipPanel::EndTip(Ref<Node> tip) {
    std::erase_if(ActiveTips, [&](const auto& each) { return each.first == tip; });
    tip->SetActive(false);
}

Routine TipPanel::CloseAfterDelay() {
    co_await RealSeconds(TipDuration);
    UIRoot::Close<TipPanel>();
}

void TipPanel::Close() {
    CloseRoutine.Stop();
    // The list is emptied before the loop, so an EndTip called meanwhile can't disturb the walk.
    for (auto& [tip, life] : std::exchange(ActiveTips, {})) {
        life.Stop();
        tip->SetActive(false);
    }
    BasePanel::Close();
}
