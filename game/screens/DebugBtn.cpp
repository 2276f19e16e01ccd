/*
 * Counts taps and, when enough have come, checks the player's counter for Key before it gives a
 * currency present, saves and shows it.
 */
#include "game/screens/DebugBtn.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/screens/RewardPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(DebugBtn)

void DebugBtn::OnCreate() { GetNode().Need<Button>().onClick.Add(Bind<&DebugBtn::OnClick>(this)); }

void DebugBtn::OnClick() {
    // Outside debug mode the tap isn't even counted. With ClickNum 5, four taps return here and
    // the fifth goes on.
    if (!DataContral::IsDebug || ++num < ClickNum) return;
    // Reset before the checks, so a refused present costs a full round of taps too.
    num = 0;
    if (!IsReward || DataContral::Player->GetCustomInfo(Key, 0) >= GiftNum) return;
    if (RewardNum <= 0 || EnumName(RewardType).empty())
        return Log::Error(fmt::format("调试奖励配置非法，类型:{0} 数量:{1}", EnumName(RewardType), RewardNum));
    DebugEvent();
    DataContral::CurrentWorld().SetCurrency(RewardType, float(RewardNum));
    DataContral::Player->AddCustomInfo(Key);
    DataContral::SaveData();
    UIRoot::Add<RewardPanel>().ShowRewards({{BaseItemType::Currency, int(RewardType), EngineExtension::ToNumString(RewardNum)}});
}
