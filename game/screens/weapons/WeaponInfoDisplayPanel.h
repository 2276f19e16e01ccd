// The card of a kind of weapon, as one might get it: nothing is rolled yet.
#pragma once

#include "game/ui/BasePanel.h"

class WeaponInfoDisplayPanel : public PopUpPanel {
    COMPONENT(WeaponInfoDisplayPanel, PopUpPanel)
public:
    void Init() override;
    void Init(int weaponDataID);                         // closes again, and logs why, when there is no such weapon

private:
    std::string Fill(int weaponDataID);                  // returns what is wrong
};
