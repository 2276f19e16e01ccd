// The money of the HUD, and what an advert would pay.
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/online/SDKManager.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/CurrencyFlyEffect.h"
#include "game/ui/CurrencyUI.h"
#include "game/ui/UIRoot.h"

namespace {
constexpr std::array PinnedCurrencyTypes{CurrencyType::Gold, CurrencyType::Diamond, CurrencyType::WeaponStone};
constexpr float ResourceADInitialDelay = 30, ResourceADVisibleTime = 20, ResourceADHiddenTime = 20;          // seconds of game time
constexpr const char* Offer = "Root/Middle/OtherBtns/Resources";

bool IsPinnedCurrency(CurrencyType type) { return std::ranges::count(PinnedCurrencyTypes, type) > 0; }

bool MayOffer() {
    const SDKManager* const adverts = SDKManager::Inst();
    return DataContral::Player->Features->IsOpen(FeatureId::CurrencyAD) && adverts && adverts->IsRewardADReady();
}
}

void MainPanel::InitCurrencyBar() {
    const auto bind = [&](Node& slot, CurrencyType type) {
        CurrencyUI& currency = slot.Need<CurrencyUI>();
        currency.Init(type);
        CurrencyUIs[type] = currency;
    };
    for (size_t i = 0; i < PinnedCurrencyTypes.size(); i++)
        bind(GetNode().Get(fmt::format("CurrencyBar/PinnedCurrencyList/PinnedCurrencySlot_{0}", i)), PinnedCurrencyTypes[i]);

    Node& source = GetNode().Get("CurrencyBar/ExpandedCurrencyList/CurrencySlotTemplate");
    for (const CurrencyConfig& currency : DataContral::Config().CurrencyConfigs) {
        if (CurrencyUIs.contains(currency.Type)) continue;
        Node& slot = Instantiate(source, source.Parent());
        slot.name = EnumName(currency.Type);
        slot.SetActive(true);
        bind(slot, currency.Type);
    }
    UIRoot::Inst()->RegisterPopupToggle(&At<Button>("CurrencyBar/CurrencyExpandButton"), &At<Image>("CurrencyBar/ExpandedCurrencyList"),
        Bind<&MainPanel::OnCurrencyListShown>(this));
    HideCurrency();
    At<Button>(Offer).onClick.Add(Bind<&MainPanel::ResourcesBtnCB>(this));
    StartResourcesRefresh(ResourceADInitialDelay);
}

Node* MainPanel::GetCurrencyBarTra(CurrencyType type) const {
    const auto slot = CurrencyUIs.find(type);
    if (slot != CurrencyUIs.end() && slot->second && (IsPinnedCurrency(type) || IsCurrencyExpanded)) return &slot->second->GetNode();
    return CurrencyBarTra->Find("CurrencyExpandButton");
}

void MainPanel::ShowCurrency(CurrencyType type, Vec3 startUIPos, int objNum) {
    CurrencyFlyEffect::Play(type, startUIPos, GetNode().IsActive() ? GetCurrencyBarTra(type) : nullptr, {}, objNum);
}

void MainPanel::ShowOneCurrency(Vec3 pos, CurrencyType type) {
    CurrencyFlyEffect::PlayOne(type, pos, GetNode().IsActive() ? GetCurrencyBarTra(type) : nullptr, {});
}

// ---- now and then an advert pays something

void MainPanel::StartResourcesRefresh(float delay) { IShowResources.Start(ShowResources(delay)); }

void MainPanel::HideResourcesAD() {
    GetNode().Get(Offer).SetActive(false);
    Tweens::StopBelow(GetNode().Get(Offer));
}

Routine MainPanel::ShowResources(float delay) {
    HideResourcesAD();
    co_await Seconds(delay);
    for (;;) {
        while (!MayOffer()) co_await NextFrame();
        if (!DataContral::CurrentWorld().TryCreateADResourceReward(ADResourceType, ADResourcesNum)) {
            co_await Seconds(ResourceADHiddenTime);
            continue;
        }
        Node& offer = GetNode().Get(Offer);
        offer.Get("ResourcesIcon").Need<Image>().SetPicture(DataContral::Config().GetCurrencyManyIcon(ADResourceType));
        offer.Get("Num").Need<Label>().SetText(EngineExtension::ToNumString(ADResourcesNum));
        offer.Get("Progress").Need<Image>().SetFillAmount(1);
        Tweens::Fill(offer.Get("Progress"), 0, ResourceADVisibleTime).SetEase(Ease::Linear);
        offer.Need<Button>().SetInteractable(true);
        offer.SetActive(true);
        co_await Seconds(ResourceADVisibleTime);
        HideResourcesAD();
        co_await Seconds(ResourceADHiddenTime);
    }
}

void MainPanel::ResourcesBtnCB() {
    if (IsResourceADRequesting || !DataContral::Player->Features->IsOpen(FeatureId::CurrencyAD)) return;
    IsResourceADRequesting = true;
    At<Button>(Offer).SetInteractable(false);
    SDKManager::Inst()->ShowRewardAD(fmt::format("Resources{0}", EnumName(ADResourceType)), Bind<&MainPanel::OnResourcesAdvert>(this));
}

void MainPanel::OnResourcesAdvert(bool hasWatched) {
    IsResourceADRequesting = false;
    Node& offer = GetNode().Get(Offer);
    if (!hasWatched) return offer.Need<Button>().SetInteractable(true);
    HideResourcesAD();
    DataContral::CurrentWorld().Earn({{ADResourceType, ADResourcesNum}});
    ShowCurrency(ADResourceType, offer.Position());
    StartResourcesRefresh(ResourceADHiddenTime);
}
