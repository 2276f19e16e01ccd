// What a currency or a character's shards are good for, and how many the player has.
#pragma once

#include "game/core/ItemDisplayInfo.h"
#include "game/ui/BasePanel.h"

class ItemInfoPanel : public PopUpPanel {
    COMPONENT(ItemInfoPanel, PopUpPanel)
public:
    void Init() override;
    void Init(const ItemDisplayInfo& info);              // closes again when there is nothing to tell

private:
    bool Fill(const ItemDisplayInfo& info);
    void Write(const std::string& name, const std::string& description, const std::string& owned);
};
