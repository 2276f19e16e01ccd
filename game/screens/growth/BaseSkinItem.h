// The cell of a character. Who owns it calls RefreshUI when something has changed.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

class Button;
class SkinItemModel;

class BaseSkinItem : public Component {
    COMPONENT(BaseSkinItem, Component)
public:
    void Init(SkinItemModel& skin, Callback<SkinItemModel&> selected);
    void RefreshUI();
    void SetSelected(bool isSelected);
    SkinItemModel* ItemModel() const { return model.Get(); }

    void OnMade() override;

private:
    void BtnCB() { if (model) onSelected(*model); }

    Ref<SkinItemModel> model;
    Callback<SkinItemModel&> onSelected;
};
