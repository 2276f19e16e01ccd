// One of the beds in the companions' hut: taken, free, or still under its sheet.
#pragma once

#include "engine/object/Node.h"

class ShowFightItem : public Component {
    COMPONENT(ShowFightItem, Component)
public:
    void Init();
    void RefreshState();
    void SetSelectable(bool isSelectable);               // somebody looks for a bed, and may have this one
    bool IsOpen() const;

private:
    void RefreshStage(const std::string& modelName) const;
    void RefreshAdvert();
    void ADButtonBtnCB();
    void OnAdvert(bool hasWatched);
    void SelectBtnCB();
    int Index() const { return GetNode().SiblingIndex(); }
};
