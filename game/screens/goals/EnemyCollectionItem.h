// A foe in the book. Who was never beaten is only a shadow.
#pragma once

#include "engine/object/Component.h"

struct AIData;

class EnemyCollectionItem : public Component {
    COMPONENT(EnemyCollectionItem, Component)
public:
    void Init(const AIData& data);
    void Refresh();
    void OnMade() override;

private:
    void BtnCB();
    const AIData* foe = nullptr;                         // a row of the tables
};
