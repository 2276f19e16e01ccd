/*
 * Holds the basic and advanced upgrade pages over the current world's EvolveSystem and keeps the
 * camera on the player while open. Init fills both roots before a page is shown, then starts the
 * focus; Close ends it over the same half second. The advanced page is gated when its toggle is
 * tried, the basic one when it is shown.
 */
#include "game/screens/growth/UpGradePanel.h"

#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/screens/growth/AdvancedUpgradeRoot.h"
#include "game/screens/growth/BasicUpgradeRoot.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/FeatureEntry.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(UpGradePanel)

static constexpr float FocusTime = 0.5f;

void UpGradePanel::Init() {
    BasePanel::Init();
    EvolveModel& evolve = *DataContral::CurrentWorld().EvolveSystem;
    BasicUpgradeRoot& basic = At<BasicUpgradeRoot>("Root/BasicUpgradeRoot");
    AdvancedUpgradeRoot& advanced = At<AdvancedUpgradeRoot>("Root/AdvancedUpgradeRoot");
    basic.Init(evolve);
    advanced.Init(evolve);
    pages.Add(At<Toggle>("Root/Bottom/RootToggleList/Basic"), basic.GetNode());
    pages.Add(At<Toggle>("Root/Bottom/RootToggleList/Advanced"), advanced.GetNode(),
        [this] { return FeatureEntry::TryEnter(GetNode(), FeatureId::AdvancedUpgrade); });
    // Added before Show(0), so the first showing is covered as well. It settles whether the basic
    // root is seen: with BasicUpgrade shut, page 0 is picked yet its node stays hidden.
    pages.onShown.Add({&basic, [&basic](int page) {
        EngineExtension::SetActiveBetter(&basic.GetNode(), page == 0 && DataContral::Player->Features->IsOpen(FeatureId::BasicUpgrade));
    }});
    pages.Show(0);
    if (FreeControl* const scene = FreeControl::Inst())
        scene->BeginPlayerFocus(FreeCameraType::TopFocus, MainPanelHideType::All, FocusTime);
}

Button* UpGradePanel::GetUpgradeButton(int itemId) const { return At<BasicUpgradeRoot>("Root/BasicUpgradeRoot").GetUpgradeButton(itemId); }

// While an advert still owes its answer the close button does nothing; Close itself isn't held
// back.
void UpGradePanel::CloseBtnCB() { if (!ADButton::IsAnswerDue()) BasePanel::CloseBtnCB(); }

void UpGradePanel::Close() {
    BasePanel::Close();
    if (FreeControl* const scene = FreeControl::Inst()) scene->EndPlayerFocus(FocusTime);
}
