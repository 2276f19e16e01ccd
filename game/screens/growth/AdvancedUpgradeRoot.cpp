/*
 * Shows the advanced items, the progress towards the next stage and that stage's rewards, and lets
 * the player advance. The EvolveModel holds all the state, and RefreshUI redraws from it after
 * Init, after an item's level or stage event, and after a successful advance. The rank drives the
 * bar, the stars and the button, with a rank below 0 drawn as 0 in the bar and the stars.
 */
#include "game/screens/growth/AdvancedUpgradeRoot.h"

#include "engine/ui/Graphics.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/PASystem.h"
#include "game/screens/growth/EvolutionFinishPanel.h"
#include "game/screens/growth/MainItemCom.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/CurrencyList.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(AdvancedUpgradeRoot)

using EngineExtension::SetActiveBetter;

// Where the five lamps stand along the wick, and its end.
static constexpr std::array StageProgressValues{0.094f, 0.235f, 0.4f, 0.6f, 0.768f, 0.925f};

void AdvancedUpgradeRoot::Init(EvolveModel& evolveModel) {
    EvolveSystem = evolveModel;
    AdvancedBuyButton = GetNode().Get("Advanced").Need<BaseBuyButton>();
    // The condition holds its own reference to the model, so it doesn't depend on this component.
    AdvancedBuyButton->SetCustomState([evolve = EvolveSystem] { return evolve->CanAdvanced(); });
    AdvancedBuyButton->SetCB(Bind<&AdvancedUpgradeRoot::AdvancedBtnCB>(this));
    GetNode().Get("CurrencyList").Need<CurrencyList>().Init({CurrencyType::Gold, CurrencyType::UpgradeTokenA, CurrencyType::UpgradeTokenB});
    MainItemCom::Fill(GetNode().Get("Scroll View/Viewport/Content/MainItemCom"), evolveModel.AdvancedItemModels());
    // The listeners are added in Init, so a second Init would add them again.
    for (const Events evt : {Events::OnMainItemUp, Events::OnMainItemAdvanced})
        EvtDispatcher::AddListener(evt, Bind<&AdvancedUpgradeRoot::RefreshUI>(this));
    RefreshUI();
}

void AdvancedUpgradeRoot::RefreshUI() {
    RefreshProgress();
    RefreshAdvancedButton();
    ShowRewards(GetNode().Get("NextReward/RewardList/RewardItem"), EvolveSystem->AdvancedRewards());
    RefreshStars();
}

float AdvancedUpgradeRoot::GetOverallProgress() const {
    const size_t rank = size_t(std::max(EvolveSystem->Rank(), 0));
    // At the last stage there is no next lamp to move towards, so the bar stands at its end. This
    // also keeps rank + 1 inside the array.
    if (rank + 1 >= StageProgressValues.size()) return StageProgressValues.back();
    // The lamps aren't evenly spaced, so progress is stretched between two neighbours: rank 1 at
    // half way gives 0.3175, midway between 0.235 and 0.4.
    return Lerp(StageProgressValues[rank], StageProgressValues[rank + 1], Clamp01(EvolveSystem->EvolutionProgress()));
}

void AdvancedUpgradeRoot::RefreshProgress() {
    int levels = 0, most = 0;
    for (const auto& item : EvolveSystem->AdvancedItemModels()) {
        // Items still locked by rank count neither as reached nor as missing. With two open items
        // at 3 of 10 and 5 of 10, the text reads 8/20, whatever the locked ones hold.
        if (item->IsRankLocked()) continue;
        levels += item->LocalLV();
        most += item->LocalMaxLV();
    }
    GetNode().Get("Progress/ProgressValue").Need<Image>().SetFillAmount(GetOverallProgress());
    GetNode().Get("Progress/ProgressScale").Need<Label>().SetText(fmt::format("{0}/{1}", levels, most));
}

void AdvancedUpgradeRoot::RefreshAdvancedButton() {
    // CanAdvanced isn't asked at the last rank, so the button stays hidden there whatever it would
    // answer.
    const bool isFinal = EvolveSystem->IsMaxRank(), canEvolve = !isFinal && EvolveSystem->CanAdvanced();
    SetActiveBetter(GetNode().Find("Max"), isFinal);
    SetActiveBetter(GetNode().Find("NextReward"), !isFinal);
    // The mask lies behind either the button or the Max sign. While levels are still missing,
    // neither it nor the button shows.
    SetActiveBetter(GetNode().Find("Mask"), isFinal || canEvolve);
    SetActiveBetter(&AdvancedBuyButton->GetNode(), canEvolve);
    AdvancedBuyButton->SetConsume({EvolveSystem->AdvancedConsumeTypes(), EvolveSystem->AdvancedConsumeNums()});
}

void AdvancedUpgradeRoot::ShowRewards(Node& firstEntry, const std::vector<AdvancedReward>& rewards) {
    // Entry i shows reward i, so the clones must be as many as the rewards.
    const std::vector<Node*> entries = EngineExtension::CloneRows(firstEntry, int(rewards.size()));
    for (size_t i = 0; i < entries.size(); i++) {
        const std::string name = PASystem::GetAttributeName(rewards[i].AttributeID, false, true);
        const std::string value = PASystem::GetAttributeValueStr(rewards[i].AttributeID, rewards[i].Value);
        entries[i]->GetInChildren<Label>()->SetText(fmt::format("{0}<color=#506d24>+{1}</color>", name, value));
    }
}

void AdvancedUpgradeRoot::RefreshStars() {
    const Node& stars = GetNode().Get("StarList");
    const int rank = std::max(EvolveSystem->Rank(), 0);
    for (int i = 0; i < stars.ChildCount(); i++) {
        // At rank 1 stars 0 and 1 are lit, star 2 is next and the rest keep the HideName label. At
        // the last rank every star is lit, even if there are more stars than ranks.
        const bool isLit = i <= rank || EvolveSystem->IsMaxRank(), isNext = !isLit && i == rank + 1;
        const Node& star = stars.Child(i);
        SetActiveBetter(star.Find("Show"), isLit);
        SetActiveBetter(star.Find("Next"), isNext);
        SetActiveBetter(star.Find("ShowName"), isLit || isNext);
        SetActiveBetter(star.Find("HideName"), !isLit && !isNext);
        // Both labels get the stage's name, so a change of state only has to switch between them.
        for (const char* name : {"ShowName", "HideName"}) star.Get(name).Need<Label>().SetText(EvolveModel::GetAdvancedStageName(i));
    }
}

void AdvancedUpgradeRoot::AdvancedBtnCB() {
    // Evolve returns nothing that is used here, so a changed rank is the sign of success. If it
    // stays the same, no finish panel opens.
    const int before = EvolveSystem->Rank();
    EvolveSystem->Evolve();
    if (EvolveSystem->Rank() == before) return;
    RefreshUI();
    UIRoot::Add<EvolutionFinishPanel>();
}
