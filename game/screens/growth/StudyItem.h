// One scroll of the chain: read, waiting to be read, or out of reach.
#pragma once

#include "engine/object/Node.h"

class BaseBuyButton;
class StudyItemModel;

class StudyItem : public Component {
    COMPONENT(StudyItem, Component)
public:
    void Init(StudyItemModel& item);
    void OnMade() override;

protected:
    virtual void ShowGains();
    void Write(const char* label, const std::string& text) const;
    Ref<StudyItemModel> Model;

private:
    void RefreshUI();
    void StudyBtnCB();
    Ref<BaseBuyButton> Study;
};

// A sealed one, with two gains.
class StudyItem2 : public StudyItem {
    COMPONENT(StudyItem2, StudyItem)
    void ShowGains() override;
};
