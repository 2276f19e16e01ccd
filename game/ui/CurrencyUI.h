// One currency: its icon and what the player has of it, always up to date.
#pragma once

#include "engine/object/Component.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/GameTypes.h"

class CurrencyUI : public Component {
    COMPONENT(CurrencyUI, Component, Currency)
public:
    CurrencyType Currency = CurrencyType::Gold;
    void Init(CurrencyType type);
    void RefreshNum();
    void RefreshIcon();

    void OnStart() override;

private:
    void OnCurrencyChange(const EvtArgs& args) { if (args.Get<CurrencyType>(0) == Currency) RefreshNum(); }
};
