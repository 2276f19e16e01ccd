/*
 * Pops up with a sound, lets both the backdrop and the close button dismiss it, and fills its
 * reward list from the rewards that the current world's EvolveSystem holds for the last evolution.
 */
#include "game/screens/growth/EvolutionFinishPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/growth/EvolveModel.h"
#include "game/screens/growth/AdvancedUpgradeRoot.h"

COMPONENT_TYPE(EvolutionFinishPanel)

void EvolutionFinishPanel::Init() {
    BasePanel::Init();
    AudioControl::ShowSFX("获得弹窗");
    for (const char* way : {"BackGround", "Root/Close"}) At<Button>(way).onClick.Add(Bind<&EvolutionFinishPanel::CloseBtnCB>(this));
    const auto& rewards = DataContral::CurrentWorld().EvolveSystem->LastEvolutionRewards();
    AdvancedUpgradeRoot::ShowRewards(GetNode().Get("Root/Reward/RewardList/RewardItem"), rewards);
}
