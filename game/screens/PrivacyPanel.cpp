/*
 * Asks for consent and hands the answer to the callback given through SetCB, after a yes has been
 * written to the save.
 */
#include "game/screens/PrivacyPanel.h"

#include "engine/device/Device.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/save/PlayerInfo.h"
#include "game/screens/PrivacyPagePanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(PrivacyPanel)

void PrivacyPanel::Init() {
    SetCurrentSortLayer(9999);
    BasePanel::Init();
    At<Button>("Root/Privacy").onClick.Add(Bind<&PrivacyPanel::PrivacyBtnCB>(this));
    At<Button>("Root/Yes").onClick.Add(Bind<&PrivacyPanel::YesBtnCB>(this));
    At<Button>("Root/No").onClick.Add(Bind<&PrivacyPanel::NoBtnCB>(this));
}

void PrivacyPanel::PrivacyBtnCB() { PrivacyPagePanel::Open(); }

void PrivacyPanel::YesBtnCB() {
    // The callback is a member of the panel that is about to close, so a copy is taken first and
    // called last, once the consent is saved.
    const Callback<bool> answer = CloseCB;
    CloseBtnCB();
    DataContral::PlayerData().IsAgreePrivacy = true;
    DataContral::SaveData();
    answer(true);
}

void PrivacyPanel::NoBtnCB() {
    Device::Quit();
    CloseCB(false);
}

