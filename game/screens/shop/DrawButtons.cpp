/*
 * Connects the buttons for drawing with a box model and passes what was drawn to the result panel.
 * Find has to come first, since it fills the references that Init and Refresh use; Init then ties
 * the buttons to a box and may be called again with another. Changes of the box or of its key
 * currency lead to Refresh, and OnFrame adds what no event here reports. Each tap goes through
 * MayDraw before the model is asked to pay.
 */
#include "game/screens/shop/DrawButtons.h"

#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/goals/TutorialManager.h"
#include "game/screens/shop/ShopExtractCardsPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/UIRoot.h"

using EngineExtension::SetActiveBetter;

void DrawButtons::Find(Node& draws, Node& around) {
    adverts = around;
    advert = around.Get("AD").Need<ADButton>();
    around.Get("AD").Need<Button>().onClick.Add(Bind<&DrawButtons::ADBtnCB>(this));
    counts[0].Jade = draws.Get("Once").Need<BaseBuyButton>(), counts[0].Key = draws.Get("KeyOnce").Need<BaseBuyButton>();
    counts[1].Jade = draws.Get("Ten").Need<BaseBuyButton>(), counts[1].Key = draws.Get("KeyTen").Need<BaseBuyButton>();
    // The callbacks keep a reference to their Count. That holds because `counts` is an array
    // inside this object and its elements never move.
    for (const Count& count : counts)
        for (const bool withKeys : {false, true})
            (withKeys ? *count.Key : *count.Jade).SetCB({this, [this, &count, withKeys] { Draw(count, withKeys); }});
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&DrawButtons::OnCurrencyChange>(this));
}

void DrawButtons::Init(ShopBoxModel& model) {
    // Let go of the box before, or it would go on refreshing these buttons; with the same box
    // again, Refresh would be bound twice.
    if (box) box->StateChanged.Remove(Bind<&DrawButtons::Refresh>(this));
    box = model;
    box->StateChanged.Add(Bind<&DrawButtons::Refresh>(this));
    counts[0].Jade->SetConsume(CurrencyType::Diamond, float(box->SingleConsume()));
    counts[1].Jade->SetConsume(CurrencyType::Diamond, float(box->TenConsume()));
    // A box without a key currency leaves the prices on the key buttons as they are.
    if (const auto key = box->KeyCurrency()) for (const Count& count : counts) count.Key->SetConsume(*key, float(count.Draws));
    Refresh();
}

bool DrawButtons::IsKeyPurchaseBlocked() const {
    return box->BoxType() == ShopBoxType::Weapon && TutorialManager::IsWeaponBoxKeyPurchaseBlocked(box->BoxId());
}

void DrawButtons::Refresh() {
    keyPurchaseBlocked = IsKeyPurchaseBlocked();
    for (const Count& count : counts) {
        // Jade and key share one place, decided for each count alone: with enough keys for one
        // draw but not for ten, KeyOnce shows beside Ten.
        const bool isOffered = IsOffered(count.Type), hasKeys = !keyPurchaseBlocked && box->CanDrawWithKey(count.Draws);
        SetActiveBetter(&count.Jade->GetNode(), isOffered && !hasKeys);
        SetActiveBetter(&count.Key->GetNode(), isOffered && hasKeys);
    }
    const bool isOffered = IsOffered(ShopDrawType::Advertisement);
    const int limit = box->AdvertisementLimit(), seconds = box->AdvertisementRefreshRemainingSeconds();
    // Held at 0 in case more adverts were used than the limit allows.
    adverts->Get("ADScale").Need<Label>().SetText(fmt::format("免费 {0}/{1}", std::max(0, limit - box->AdvertisementUsedCount()), limit));
    SetActiveBetter(adverts->Find("RefreshBG"), isOffered && seconds > 0);
    // Rounds up: 61 seconds give (61 + 59) / 60 = 2 minutes, 60 give 1.
    adverts->Get("RefreshBG/RefreshTime").Need<Label>().SetText(fmt::format("{0}分钟后刷新", (seconds + 59) / 60));      // begun ones count
    advert->SetBusinessInteractable(isOffered && box->CanDrawAdvertisement() && !(AdvertWaitsForCountdown && seconds > 0));
    nextRefresh = Time::RealNow() + 60;
}

void DrawButtons::OnFrame() {
    // The tutorial's block is compared on every frame, because nothing here listens for its
    // changes; the minute is for the countdown text.
    if (box && (IsKeyPurchaseBlocked() != keyPurchaseBlocked || Time::RealNow() >= nextRefresh)) Refresh();
}

void DrawButtons::OnCurrencyChange(const EvtArgs& args) { if (box && box->KeyCurrency() == args.Get<CurrencyType>(0)) Refresh(); }

// ---- drawing

// One draw after the other: each is seen before the next is paid, however many fingers there are.
bool DrawButtons::MayDraw(ShopDrawType type) const {
    const ShopExtractCardsPanel* const result = UIRoot::Get<ShopExtractCardsPanel>();
    // While a result is open, only the buttons beneath its node may draw, so a card in the shop
    // behind it can't start another draw.
    return box && IsOffered(type) && !ADButton::IsAnswerDue() && (!result || adverts->IsBelow(result->GetNode()));
}

void DrawButtons::Draw(const Count& count, bool withKeys) {
    const BaseBuyButton& button = withKeys ? *count.Key : *count.Jade;
    // Asked at the tap as well: the button may have been hidden, or the keys blocked, since it was
    // last drawn.
    if (!button.GetNode().IsActive() || !MayDraw(count.Type) || (withKeys && IsKeyPurchaseBlocked())) return;
    ShopBoxModel::Displays rewards;
    const auto drawForJade = [&] { return count.Draws == 1 ? box->TryDrawSingle(rewards) : box->TryDrawTen(rewards); };
    if (withKeys ? box->TryDrawWithKey(count.Draws, rewards) : drawForJade()) Show(count.Type, rewards);
}

void DrawButtons::ADBtnCB() {
    if (!MayDraw(ShopDrawType::Advertisement)) return;
    advert->ShowRewardAD(box->BoxType() == ShopBoxType::Weapon ? "ShopWeaponBox" : "ShopSkinBox", {this, [this](bool hasWatched) {
        ShopBoxModel::Displays rewards;
        if (hasWatched && box->TryDrawAfterAdvertisement(rewards)) Show(ShopDrawType::Advertisement, rewards);
    }});
}

void DrawButtons::Show(ShopDrawType type, const ShopBoxModel::Displays& rewards) const {
    // An open result is used again and keeps its box and draw type; only the first draw sets them.
    if (ShopExtractCardsPanel* const result = UIRoot::Get<ShopExtractCardsPanel>()) result->ShowAgain(rewards);
    else UIRoot::Add<ShopExtractCardsPanel>().Init(*box, rewards, type);
}
