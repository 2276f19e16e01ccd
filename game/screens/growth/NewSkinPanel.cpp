/*
 * Plays a sound and wires the backdrop in Init, then leaves it to its opener to call Show with the
 * character whose icon and name it displays.
 */
#include "game/screens/growth/NewSkinPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/growth/SkinItemModel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(NewSkinPanel)

void NewSkinPanel::Init() {
    PopUpPanel::Init();
    AudioControl::ShowSFX("获得弹窗");
    At<Button>("BackGround").onClick.Add(Bind<&NewSkinPanel::CloseBtnCB>(this));
}

void NewSkinPanel::Show(const SkinItemModel& item) {
    At<Image>("Root/SkinIcon").SetPicture(item.Icon());
    At<Label>("Root/Name").SetText(item.Data().Name);
}

