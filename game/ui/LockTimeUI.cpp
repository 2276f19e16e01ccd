/*
 * Writes the seconds left of the local day into a label, at creation and with each FreeUpdate.
 */
#include "game/ui/LockTimeUI.h"

#include "engine/time/Time.h"
#include "engine/ui/Graphics.h"
#include "game/core/GameSupport.h"
#include "game/core/NumberTexts.h"

COMPONENT_TYPE(LockTimeUI)

void LockTimeUI::OnCreate() {
    GameSupport::AddListener_FreeUpdate(Bind<&LockTimeUI::FreeUpdate>(this));
    FreeUpdate();
}

void LockTimeUI::FreeUpdate() {
    const DateTime now = Time::Local();
    // At 23:59:50 this gives 86400 - 86390 = 10.
    const int left = 86400 - (now.hour * 3600 + now.minute * 60 + now.second);
    GetNode().Get("TimeValue").Need<Label>().SetText(EngineExtension::ToTimeStr(left));
}
