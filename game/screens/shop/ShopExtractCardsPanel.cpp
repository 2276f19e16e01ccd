/*
 * Plays the opening of a chest and reveals the drawn rewards one by one, then offers the same kind
 * of draw again. The first Init finds the controls; the second brings box and rewards and waits
 * for a tap on Start. ShowAgain skips that tap and opens at once. All timing hangs on the `reveal`
 * sequence: while it is active the way back is shut, and OnFrame notices its end and brings the
 * buttons back.
 */
#include "game/screens/shop/ShopExtractCardsPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/ResourcesConfig.h"
#include "game/ui/ADButton.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/CurrencyList.h"

COMPONENT_TYPE(ShopExtractCardsPanel)

namespace {
constexpr float RewardRevealInterval = 0.1f, RewardRevealDuration = 0.15f, HighGradeEmphasisDuration = 0.5f, HighGradeEmphasisScale = 1.15f;
constexpr float HighGradeScreenShakeDuration = 0.4f, HighGradeScreenShakeStrength = 20;
constexpr int HighGradeScreenShakeVibrato = 18;

// Depends on the order of the enum: Epic and whatever stands after it count as precious.
bool IsHighGrade(WeaponGradeType grade) { return grade >= WeaponGradeType::Epic; }

WeaponGradeType GradeOf(const ItemDisplayInfo& reward) {
    SpriteRef icon;
    WeaponGradeType grade;
    BaseItemUI::TryResolveDisplay(reward, icon, grade);
    return grade;
}

void ShowArt(Node& list, const std::string& name) { EngineExtension::ShowOnlyChild(list, list.Get(name).SiblingIndex()); }
}

void ShopExtractCardsPanel::Init() {
    BasePanel::Init();
    StartBtn = At<Button>("Root/Start");
    BackBtn = At<Button>("Root/Back");
    StartBtn->onClick.Add(Bind<&ShopExtractCardsPanel::StartBtnCB>(this));
    chestAnimation = At<AnimHelper>("Root/Treasure_Open");
    At<CurrencyList>("Root/CurrencyList").Init({CurrencyType::Diamond, CurrencyType::SilverKey, CurrencyType::GoldKey});
    // Only the way of drawing that led to this result is offered again, so after a single draw
    // neither Ten nor the advert appears.
    draws.IsOffered = [this](ShopDrawType type) { return IsReady() && type == drawType; };
    draws.AdvertWaitsForCountdown = true;
    draws.Find(GetNode().Get("Root"), GetNode().Get("Root/AD"));
}

void ShopExtractCardsPanel::Init(ShopBoxModel& boxModel, Displays rewards, ShopDrawType resultDrawType) {
    // Refused here because OpenChest takes the last cell for the glow, and there would be none.
    if (rewards.empty()) throw InvalidOperation("抽卡结算奖励不能为空。");
    model = boxModel;
    drawType = resultDrawType;
    hasStartedChestOpen = false;
    PrepareRewards(std::move(rewards));
    ShowArt(GetNode().Get("Root/Treasure_Open/Close"), model->Key() + "_Close");
    ShowArt(GetNode().Get("Root/Treasure_Open/Open"), model->Key() + "_Open");
    chestAnimation->Play("Treasure_Start");
    Tweens::Fade(StartBtn->GetNode().Get("Text"), 1, 0.3f).From(0).SetDelay(0.5f).SetRealTime();             // when the casket has landed
    draws.Init(*model);
    RefreshButtonState();
}

void ShopExtractCardsPanel::ShowAgain(Displays rewards) {
    PrepareRewards(std::move(rewards));
    OpenChest();
}

void ShopExtractCardsPanel::PrepareRewards(Displays rewards) {
    // The old sequence must stop before the list is filled again, or its tweens would go on moving
    // cells that now show other rewards.
    reveal.Stop();
    // Rewards of the same grade keep the order in which they were drawn.
    std::ranges::stable_sort(rewards, {}, GradeOf);      // the best one comes last
    BaseItemUI::ShowList(GetNode().Get("Root/RewardList/BaseItemUI"), rewards, true);
    cells.clear();
    for (size_t i = 0; i < rewards.size(); i++) {
        Node& cell = GetNode().Get("Root/RewardList").Child(int(i));
        // Scaled to nothing until AddReward lets the cell grow in its turn.
        cell.SetLocalScale({});
        // Of something precious only the frame is seen at first.
        const bool isPrecious = IsHighGrade(cell.Need<BaseItemUI>().Grade());
        // Set for ordinary rewards too, since a cell may have been left at another size by an
        // earlier list.
        for (const char* part : {"ItemIcon", "Num"}) cell.Get(part).SetLocalScale(isPrecious ? Vec3{} : Vec3{1, 1, 1});
        cells.emplace_back(cell);
    }
}

void ShopExtractCardsPanel::StartBtnCB() { if (model && !hasStartedChestOpen) OpenChest(); }

// Everything that follows is in one sequence, which ends whatever becomes of the clips: the way back always returns.
void ShopExtractCardsPanel::OpenChest() {
    // Set before anything plays, so a second tap on Start does nothing.
    hasStartedChestOpen = true;
    AudioControl::ShowSFX("开宝箱播放");
    const ClipRef opening = chestAnimation->GetClip("Treasure_Open");
    chestAnimation->Play(opening);
    // After the sorting the last cell holds the highest grade, so it gives the glow its colour.
    ShowGlow(cells.back()->Need<BaseItemUI>().Grade());
    reveal = Sequence();
    reveal.SetRealTime();
    // Without the clip its length counts as 0 and Treasure_End follows at once.
    reveal.InsertCallback(opening ? opening->length : 0, {this, [this] { chestAnimation->Play("Treasure_End"); }});
    float at = rewardRevealDelay;
    for (const Ref<Node>& cell : cells) AddReward(*cell, at);
    RefreshButtonState();
}

// Places one cell in the sequence at `at` and moves `at` on to the start of the next. An ordinary
// reward takes 0.1 seconds, less than the 0.15 it grows, so neighbours overlap; a precious one
// takes 0.15 + 0.5 = 0.65 and is alone. Two ordinary ones and a precious one start at 0, 0.1 and
// 0.2 after the delay, and a fourth would start at 0.85.
void ShopExtractCardsPanel::AddReward(Node& cell, float& at) {
    reveal.Insert(at, Tweens::Scale(cell, 1, RewardRevealDuration).SetEase(Ease::OutBack));
    if (!IsHighGrade(cell.Need<BaseItemUI>().Grade())) {
        at += RewardRevealInterval;
        return;
    }
    reveal.InsertCallback(at, {this, [] { AudioControl::ShowSFX("宝箱抽卡出现紫色时播一次"); }});
    at += RewardRevealDuration;
    reveal.InsertCallback(at, Bind<&ShopExtractCardsPanel::ShakeScreen>(this));
    constexpr float half = HighGradeEmphasisDuration / 2;
    // Two loops of 0.25 seconds, up to 1.15 and back to 1, fill the 0.5 of the emphasis; the icon
    // and number appear during the first.
    reveal.Insert(at, Tweens::Scale(cell, HighGradeEmphasisScale, half).SetEase(Ease::InOutSine).SetLoops(2, Loop::BackAndForth));
    for (const char* part : {"ItemIcon", "Num"}) reveal.Insert(at, Tweens::Scale(cell.Get(part), 1, half).SetEase(Ease::OutBack));
    at += HighGradeEmphasisDuration;
}

void ShopExtractCardsPanel::ShakeScreen() {
    screenShake.Stop(true);                              // back in its place
    constexpr Vec3 strength{HighGradeScreenShakeStrength, HighGradeScreenShakeStrength, 0};
    // Runs beside the sequence, not in it. Its 0.4 seconds end before the emphasis does, so the
    // shake of one precious reward is over when the next begins.
    screenShake = Tweens::ShakePosition(
        GetNode().Get("Root"), HighGradeScreenShakeDuration, strength, HighGradeScreenShakeVibrato, 60).SetRealTime();
}

// It glows through the lid in the colour of something precious before anything is seen.
void ShopExtractCardsPanel::ShowGlow(WeaponGradeType best) {
    constexpr Colour lamplight{1, 0.85f, 0.4f};
    const Colour colour = IsHighGrade(best) ? DataContral::Config().GetGradeColor(best) : lamplight;
    for (const char* part : {"Shine", "Light/Rays", "Light/Beam"}) At<Image>(fmt::format("Root/Treasure_Open/{0}", part)).colour = colour;
    // Lasts exactly the delay before the first reward, so the glow is at its strongest when that
    // one appears.
    Tweens::Fade(GetNode().Get("Root/Treasure_Open/Shine"), 0.9f, rewardRevealDelay).From(0.3f).SetRealTime();
}

// ---- buttons

void ShopExtractCardsPanel::RefreshButtonState() {
    // Remembers what the buttons were drawn for; OnFrame compares against it and refreshes once at
    // the change instead of on every frame.
    wasRevealing = reveal.IsActive();
    BackBtn->GetNode().SetActive(!wasRevealing);
    StartBtn->GetNode().SetActive(!hasStartedChestOpen);
    GetNode().Get("Root/AD").SetActive(draws.IsOffered(ShopDrawType::Advertisement));
    draws.Refresh();
}

void ShopExtractCardsPanel::OnFrame() {
    draws.OnFrame();
    if (model && reveal.IsActive() != wasRevealing) RefreshButtonState();
}

// Closing waits for the reveal, and for the answer of an advert, whose reward is to be shown in
// this panel.
void ShopExtractCardsPanel::CloseBtnCB() { if (!reveal.IsActive() && !ADButton::IsAnswerDue()) BasePanel::CloseBtnCB(); }
