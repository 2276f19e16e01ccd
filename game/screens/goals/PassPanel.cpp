/*
 * Builds a scrolling list with a row for each step of a reward track and opens it at the step the
 * track wants in view. The two passes differ in the track and the place name they hand to
 * ShowTrack. From then on the track's Changed event refreshes the rows already made.
 */
#include "game/screens/goals/PassPanel.h"

#include "engine/ui/Controls.h"
#include "engine/ui/Layout.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/goals/BattlePassModel.h"
#include "game/screens/goals/PassRow.h"
#include "game/tower/TowerBattlePassModel.h"
#include "game/tower/TowerModel.h"

COMPONENT_TYPE(PassPanel)
COMPONENT_TYPE(BattlePassPanel)
COMPONENT_TYPE(TowerBattlePassPanel)

Node& PassPanel::ShowTrack(RewardTrack& track, const char* place) {
    BasePanel::Init();
    Scroll& view = At<Scroll>("Root/Scroll View");
    const auto& steps = track.Rewards();
    const std::vector<Node*> rows = EngineExtension::CloneRows(view.content->Child(0), int(steps.size()));
    for (size_t i = 0; i < rows.size(); i++) rows[i]->Need<PassRow>().Init(track, steps[i], place);
    EvtDispatcher::AddListener(track.Changed(), Bind<&PassPanel::Refresh>(this));

    // The focus level has to be among the steps, as its index picks the row to scroll to.
    const auto focus = std::ranges::find(steps, track.GetFocusLevel(), &RewardTrack::Step::LV);
    // Fresh clones have no final positions until the layout has run, and the scroll value is
    // measured from them.
    Layout::RebuildNow(*view.content);
    view.SetNormalisedPosition({0, 1 - ToolManager::GetScrollViewVerticalPosValue(*rows[size_t(focus - steps.begin())], view, false)});
    return *rows.front();
}

void PassPanel::Refresh() { for (PassRow* row : GetNode().GetAllInChildren<PassRow>()) row->Refresh(); }

// Nothing hangs above the first lantern.
void BattlePassPanel::Init() {
    const Node& first = ShowTrack(DataContral::BattlePass(), "BattlePass");
    for (const char* cord : {"Line", "Lock/Line"}) first.Get(cord).SetActive(false);
}

void TowerBattlePassPanel::Init() { ShowTrack(*DataContral::Tower().BattlePass, "TowerBattlePass"); }
