/*
 * Strikes the forge on a tap and plays the clip that shows the reward. Init ties the buy button
 * and the drawing to one model, whose StateChanged brings rank, price and the full sign up to
 * date.
 */
#include "game/screens/weapons/ForgeRoot.h"

#include "engine/ui/Graphics.h"
#include "game/core/AudioControl.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/BaseItemUI.h"

COMPONENT_TYPE(ForgeRoot)

void ForgeRoot::OnMade() {
    BuyButton = GetNode().Get("BaseBuyButton").Need<BaseBuyButton>();
    ForgeShowAnimation = GetNode().Get("ForgeShow").Need<AnimHelper>();
    ForgeRewardItem = GetNode().Get("ForgeShow/BaseItemUI_Mini").Need<BaseItemUI>();
}

void ForgeRoot::Init(WeaponForgeModel& model) {
    Model = model;
    // Holds its own Ref to the model, so the button can ask without this page.
    BuyButton->SetCustomState([forge = Model] { return forge->CanForge(); });
    BuyButton->SetCB(Bind<&ForgeRoot::BaseBuyButtonBtnCB>(this));
    model.StateChanged.Add(Bind<&ForgeRoot::RefreshUI>(this));
    RefreshUI();
}

void ForgeRoot::OnDisable() { if (ForgeShowAnimation) ForgeShowAnimation->StopAtStart(); }

void ForgeRoot::RefreshUI() {
    GetNode().Get("Rank").Need<Label>().SetText(fmt::format("等级{0}", Model->ShowRank()));
    BuyButton->SetConsume(CurrencyType::WeaponStone, float(Model->ForgeConsume()));
    EngineExtension::SetActiveBetter(GetNode().Find("Full"), Model->ForgeExp() >= Model->MaxForgeExp());
}

bool ForgeRoot::IsForgeAnimationPlaying() const { return ForgeShowAnimation->IsPlaying(); }

void ForgeRoot::BaseBuyButtonBtnCB() {
    ItemDisplayInfo reward;
    // The clip is asked first: a tap while it runs must not forge again and replace the reward
    // still on show.
    if (IsForgeAnimationPlaying() || !Model->TryForge(reward)) return;
    ForgeRewardItem->Init(reward, false);
    ForgeRewardItem->ShowRays();
    constexpr float rises = 0.5f;                        // of the clip
    // The grade is taken by value now, as the sound comes only halfway through the clip.
    const auto ring = [grade = ForgeRewardItem->Grade()] { AudioControl::ShowSFX(fmt::format("Forge_{0}", EnumName(grade))); };
    ForgeShowAnimation->Play("Forge_ForgePanel", {}, {{rises, ring}});
}
