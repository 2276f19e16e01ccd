// The house of burnt scrolls. While one is being read, a sign over the house tells how long it takes; when it is done, the sign
// hands it over.
#pragma once

#include "game/world/village/BaseMachine.h"

class ADButton;
class Image;
class Label;
class StudyModel;

class StudyFactory : public BaseMachine {
    COMPONENT(StudyFactory, BaseMachine)
public:
    bool IsUnlock() const override { return true; }
    bool IsStudying() const;                             // or one waits to be claimed
    void Init() override;

    void OnMade() override;
    void OnDestroy() override;

protected:
    void ClickBtnCB() override;
    bool MayOpen() const override { return !IsStudying(); }

private:
    void RefreshUI();
    void OnFreeUpdate();
    void ADButtonBtnCB();
    void FinishBtnCB();

    StudyModel& Model() const;
    Ref<Node> UITra, FinishTra;
    Ref<ADButton> adButton;
    Ref<Image> IconImg, ProgressImg;
    Ref<Label> TimeText;
};
