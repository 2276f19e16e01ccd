/*
 * Shows one foe of the book as a cell that opens his page on a tap. Init sets what stays the same,
 * such as name, icon and red point, and Refresh sets what changes with the kills. Refresh reads
 * the foe without a check, so Init has to come first.
 */
#include "game/screens/goals/EnemyCollectionItem.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/RedPointNames.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/tables/WorldRows.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/screens/goals/EnemyCollectionInfoPanel.h"
#include "game/ui/RedPoint.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(EnemyCollectionItem)

void EnemyCollectionItem::OnMade() { GetNode().Need<Button>().onClick.Add(Bind<&EnemyCollectionItem::BtnCB>(this)); }

void EnemyCollectionItem::Init(const AIData& data) {
    foe = &data;
    const Node& cell = GetNode();
    cell.Get("Name").Need<Label>().SetText(data.Name);
    cell.Get("BossTag").SetActive(data.EnemyType == BaseEnemyType::Boss);
    cell.Get("RedPoint").Need<RedPoint>().InitRedPoint(RedPointNames::Enemy(data.ID));
    const auto icon = AssetPackageManager::Inst->GetIcon("Enemy", data.AssetName);
    // Both images get the same picture, and Refresh then shows one of them depending on whether
    // the foe is known.
    for (const char* image : {"ShowIcon", "GrayIcon"}) cell.Get(image).Need<Image>().SetPicture(icon);
    Refresh();
}

void EnemyCollectionItem::Refresh() {
    const Node& cell = GetNode();
    const EnemyCollectionProgress progress = DataContral::EnemyCollection().GetProgress(foe->ID);
    const bool isKnown = progress.IsUnlocked();
    // A foe that is still locked can't be tapped, which fits ShowEnemy, where such an id is
    // refused.
    cell.Need<Button>().SetInteractable(isKnown);
    cell.Get("ShowIcon").SetActive(isKnown);
    cell.Get("GrayIcon").SetActive(!isKnown);
    // The enemy type serves as the child's index, so the backgrounds must lie in the order of the
    // enum. For an unknown foe -1 matches none of them.
    EngineExtension::ShowOnlyChild(cell.Get("BGList"), isKnown ? int(foe->EnemyType) : -1);
    cell.Get("ProgressBG/Progress").Need<Image>().SetFillAmount(progress.Progress);
    cell.Get("ProgressBG/ProgressFull").SetActive(progress.Progress >= 1);
    cell.Get("ProgressBG/ProgressScle").Need<Label>().SetText(fmt::format("{0}/{1}", progress.KillCount, progress.CurrentTarget));
}

void EnemyCollectionItem::BtnCB() { UIRoot::Add<EnemyCollectionInfoPanel>().ShowEnemy(foe->ID); }
