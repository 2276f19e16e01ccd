/*
 * Shows a countdown while the model reports sleep time left for one spawn id and hides it at zero;
 * Init subscribes the recurring check that OnDestroy takes off again.
 */
#include "game/enemies/AICreatTimeTip.h"

#include "engine/ui/Graphics.h"
#include "game/core/EngineExtension.h"
#include "game/core/GameSupport.h"
#include "game/enemies/AreaModel.h"

COMPONENT_TYPE(AICreatTimeTip)

void AICreatTimeTip::OnCreate() {
    rootTra = GetNode().Find("Root");
    timeValue = EngineExtension::Find<Label>(GetNode(), "Root/TimeValue");
}

void AICreatTimeTip::Init(AreaModel& area, int spawnId) {
    model = area;
    spawnID = spawnId;
    // Taking the listener off first keeps a repeated Init from leaving two.
    GameSupport::RemoveListener_FreeUpdate(Bind<&AICreatTimeTip::FreeUpdate>(this));
    GameSupport::AddListener_FreeUpdate(Bind<&AICreatTimeTip::FreeUpdate>(this));
    FreeUpdate();
}

void AICreatTimeTip::OnDestroy() { GameSupport::RemoveListener_FreeUpdate(Bind<&AICreatTimeTip::FreeUpdate>(this)); }

void AICreatTimeTip::FreeUpdate() {
    const float time = model ? model->SleepTime(spawnID) : 0;
    EngineExtension::SetActiveBetter(rootTra, time != 0);
    // The text changes once per whole second: 12.9 and 12.1 both give 12.
    if (time == 0 || int(time) == shownSeconds || !timeValue) return;
    shownSeconds = int(time);
    timeValue->SetText(EngineExtension::ToTimeStr(time));
}
