/*
 * Runs the sign over the house where studies are made. The study model holds the state; this class
 * keeps only references to the sign's parts and reads the rest anew. Start and finish events
 * redraw the whole sign, while the free update moves the bar and the clock. A click on the house
 * opens the list of studies, and the sign's own buttons shorten a study or claim it.
 */
#include "game/world/village/StudyFactory.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/GameSupport.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "game/screens/growth/StudyFinishPanel.h"
#include "game/screens/growth/StudyPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/UIRoot.h"
#include "game/world/village/Bubble.h"

COMPONENT_TYPE(StudyFactory)

using EngineExtension::SetActiveBetter;

StudyModel& StudyFactory::Model() const { return DataContral::Study(); }
bool StudyFactory::IsStudying() const { return Model().IsStudying(); }

void StudyFactory::OnMade() {
    BaseMachine::OnMade();
    UITra = GetNode().Get("UI");
    const Node& sign = UITra->Get("Root/Show");
    IconImg = sign.Get("Icon").Need<Image>();
    ProgressImg = sign.Get("Progress").Need<Image>();
    TimeText = sign.Get("Time").Need<Label>();
    adButton = sign.Get("ADButton").Need<ADButton>();
    FinishTra = sign.Get("Finish");
    sign.Get("ADButton").Need<Button>().onClick.Add(Bind<&StudyFactory::ADButtonBtnCB>(this));
    sign.Get("Finish/Finish").Need<Button>().onClick.Add(Bind<&StudyFactory::FinishBtnCB>(this));
}

void StudyFactory::Init() {
    BaseMachine::Init();
    GameSupport::AddListener_FreeUpdate(Bind<&StudyFactory::OnFreeUpdate>(this));
    for (const Events change : {Events::OnStudyStart, Events::OnStudyFinish})
        EvtDispatcher::AddListener(change, Bind<&StudyFactory::RefreshUI>(this));
    RefreshUI();
}

void StudyFactory::OnDestroy() { GameSupport::RemoveListener_FreeUpdate(Bind<&StudyFactory::OnFreeUpdate>(this)); }

void StudyFactory::RefreshUI() {
    SetActiveBetter(UITra, IsStudying());
    if (!IsStudying()) return Offer();                   // the next one, without a step outside
    IconImg->SetPicture(Model().CurrentItem()->Icon());
    // Scaled to nothing while a study runs, as the house takes no new one until then.
    ShowUITra->SetLocalScale({});
    // Fills in the time at once, so the sign doesn't show old numbers until the next update.
    OnFreeUpdate();
}

void StudyFactory::OnFreeUpdate() {
    if (!IsStudying()) return;
    const float left = Model().StudyingTime();
    SetActiveBetter(&TimeText->GetNode(), left > 0);
    // The model has to give exactly 0 when the time is up; the clock and the finish button are
    // never shown together.
    SetActiveBetter(FinishTra, left == 0);
    // With 30 of 120 left the bar stands at 1 - 0.25 = 0.75.
    ProgressImg->SetFillAmount(1 - left / Model().CurrentItem()->StudyingTime());
    if (left > 0) TimeText->SetText(EngineExtension::ToTimeStrChinese(left));
}

void StudyFactory::ADButtonBtnCB() {
    constexpr float all = 99999;
    adButton->ShowRewardAD("StudyAccelerate", {this, [this](bool hasWatched) {
        if (!hasWatched) return;
        Model().AccelerateStudy(all);
        OnFreeUpdate();
    }});
}

void StudyFactory::FinishBtnCB() {
    // The button hangs under the sign, which is up only while there is a current item to hand
    // over.
    UIRoot::Add<StudyFinishPanel>().Init(*Model().CurrentItem());
    AudioControl::ShowSFX("SFX_基因改造完成点按钮");
}

void StudyFactory::ClickBtnCB() { UIRoot::Add<StudyPanel>(); }
