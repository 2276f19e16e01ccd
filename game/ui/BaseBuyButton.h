// A button with a price. It answers while the player can pay all of it, and the owner's own condition holds.
//
//     buy->SetCB(Bind<&FriendInfoPanel::LevelUpBtnCB>(this));
//     buy->SetConsume(CurrencyType::Gold, 500);
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "game/core/EvtDispatcher.h"
#include "game/growth/CurrencyCost.h"

class Button;
class Label;

enum class CurrencyNumDisplayType : int { Required, RequiredAndCurrent };
DESCRIBE_ENUM(CurrencyNumDisplayType, Required, RequiredAndCurrent)

class BaseBuyButton : public Component {
    COMPONENT(BaseBuyButton, Component, ChangeNumColor, RedColor, NumDisplayType, AutoPay)
public:
    bool ChangeNumColor = false;                         // what can't be paid is red
    Colour RedColor{1, 0, 0, 1};
    CurrencyNumDisplayType NumDisplayType = CurrencyNumDisplayType::Required;
    bool AutoPay = true;                                 // takes the price itself; off in cells/BuyButton, where a model does

    void SetConsume(CurrencyType type, float num);       // nothing for 0
    void SetConsume(const CurrencyCost& cost);
    void SetCustomState(std::function<bool()> state);
    void SetCB(Callback<> callback) { CB = std::move(callback); }
    void SetAutoPay(bool autoPay) { AutoPay = autoPay; }
    void RefreshUI();
    bool CanUnlock() const;

    void OnMade() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void BtnCB();
    void OnCurrencyChange(const EvtArgs& args);
    void ShowCost(Node& item, CurrencyType type, float num) const;

    Ref<Button> Btn;
    Ref<Node> ConsumeList;                               // its first child is copied for every currency
    CurrencyCost cost;
    std::function<bool()> CustomState;
    Callback<> CB;
};
