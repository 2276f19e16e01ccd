/*
 * Shows the daily gifts and pays out the one for the current day. Day drives everything: Init(day)
 * sets it and marks the cells as past, current or to come, and GetBtnCB turns it into a currency.
 * Init() starts with the day already stored, 1 by default, and a later Init(day) may replace it.
 */
#include "game/screens/goals/SignPanel.h"

#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(SignPanel)

void SignPanel::Init() {
    PopUpPanel::Init();
    At<Button>("Root/Get").onClick.Add(Bind<&SignPanel::GetBtnCB>(this));
    FreeControl::ShowScene({"Show_Sign"});
    Init(Day);
}

void SignPanel::Init(int day) {
    Day = day;
    const Node& list = GetNode().Get("Root/List");
    for (int i = 0; i < list.ChildCount(); i++) {
        Node& cell = list.Child(i);
        // On day 2 the three cells get -1, 0 and 1: old, current and next.
        const int from = i + 1 - day;                    // days from today
        cell.Get("Old").SetActive(from < 0);
        cell.Get("Current").SetActive(from == 0);
        cell.Get("Next").SetActive(from > 0);
        cell.Need<Button>().SetInteractable(from == 0);
        // Init(day) can run more than once, and without this the endless pulses would pile up or
        // stay on yesterday's cell.
        Tweens::StopAll(cell);
        if (from == 0) Tweens::Scale(cell, 1.05f, 0.5f).SetLoops(-1, Loop::BackAndForth).SetRealTime();
    }
}

void SignPanel::GetBtnCB() {
    constexpr float amount = 100;
    const int day = Day;
    if (day < 1 || day > 3) return;
    Day = 0;                                             // two fingers take it once
    // Day 1 gives gold, days 2 and 3 give diamonds, 100 of either.
    const CurrencyType gift = day == 1 ? CurrencyType::Gold : CurrencyType::Diamond;
    DataContral::CurrentWorld().Earn({{gift, amount}});
    UIRoot::MainPanel->ShowCurrency(gift, GetNode().Get("Root/List").Child(day - 1).Position());
    CloseBtnCB();
}

void SignPanel::Close() {
    PopUpPanel::Close();
    FreeControl::HideScene();
}
