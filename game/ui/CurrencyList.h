// The currencies at the top of a screen. Icons fly to its slots.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"
#include "game/core/GameTypes.h"

#include <vector>

class CurrencyUI;

class CurrencyList : public Component {
    COMPONENT(CurrencyList, Component)
public:
    void Init(const std::vector<CurrencyType>& currencyTypes);
    Node* GetCurrencyTarget(CurrencyType type) const;    // none when it isn't in the list
    bool PlayFly(CurrencyType type, Vec3 startUIWorldPosition, Callback<> finishCB, int objNum);
    bool AddCurrencyAndPlayFly(CurrencyType type, Vec3 startUIWorldPosition, double num, Callback<> finishCB, int objNum);

    void OnMade() override { GetNode().Get("BaseCurrencyUI").SetActive(false); }

private:
    std::vector<Ref<CurrencyUI>> items;                  // those that show
};
