/*
 * Hands each charm in the scene its blessing, matching them by their order.
 */
#include "game/screens/goals/BuffPanel.h"

#include "engine/base/Log.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/BuffModel.h"
#include "game/screens/goals/BuffItem.h"

COMPONENT_TYPE(BuffPanel)

void BuffPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&BuffPanel::CloseBtnCB>(this));
    BuffModel& blessings = *DataContral::CurrentWorld().Buff;
    const std::vector<BuffItem*> charms = GetNode().Get("Root/ItemList").GetAllInChildren<BuffItem>();
    // Each charm later reads the model's list at its own index, so a different count is refused
    // before a single one is set up. The background button is bound by then and still closes the
    // panel.
    if (charms.size() != blessings.Items().size()) return Log::Error("BuffPanel 初始化失败：BuffItem 数量与 BuffData 配置数量不一致。");
    for (size_t i = 0; i < charms.size(); i++) charms[i]->Init(blessings, int(i));
}
