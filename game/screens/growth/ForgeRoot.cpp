/*
 * Runs the weapon forge: it shows the rank and the price, lets a tap on the buy button try one
 * forging, and plays the hammer animation around the item that came out. OnMade finds the child
 * controls, so it has to run before Init, which binds the model and draws the first state. Later
 * redraws come through the model's StateChanged, as the button callback doesn't touch the labels
 * itself.
 */
#include "game/screens/growth/ForgeRoot.h"

#include "engine/ui/Graphics.h"
#include "game/core/AudioControl.h"
#include "game/core/EngineExtension.h"
#include "game/progression/WeaponForgeModel.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/BaseItemUI.h"

COMPONENT_TYPE(ForgeRoot)

namespace {
constexpr const char* Blow = "Forge_ForgePanel";
constexpr float BlowLands = 0.53333336f;                 // seconds
}

void ForgeRoot::OnMade() {
    BuyButton = GetNode().Get("BaseBuyButton").Need<BaseBuyButton>();
    ForgeShowAnimation = GetNode().Get("ForgeShow").Need<AnimHelper>();
    ForgeRewardItem = GetNode().Get("ForgeShow/BaseItemUI_Mini").Need<BaseItemUI>();
}

void ForgeRoot::Init(WeaponForgeModel& model) {
    Model = model;
    BuyButton->SetAutoPay(false);                        // the model pays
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
    // The animation is checked first, so a tap during the blow never reaches TryForge.
    if (IsForgeAnimationPlaying() || !Model->TryForge(reward)) return;
    ForgeRewardItem->Init(reward, false);
    // Play takes the sound's moment as a share of the clip, so the seconds are divided by its
    // length: in a clip of 1.0666667 seconds the blow sounds at 0.5.
    if (const ClipRef clip = ForgeShowAnimation->GetClip(Blow))
        ForgeShowAnimation->Play(clip, {}, {{BlowLands / clip->length, [] { AudioControl::ShowSFX("打铁"); }}});
}
