/*
 * Completes the running study and shows what it gave. The plain Init hooks up the closing button;
 * the one with a model calls StudyFinish, then opens the layout for one gain or for two and fills
 * it in. As it changes the study state, it mustn't be used as a mere refresh.
 */
#include "game/screens/growth/StudyFinishPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/growth/PASystem.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"

COMPONENT_TYPE(StudyFinishPanel)

void StudyFinishPanel::Init() {
    PopUpPanel::Init();
    At<Button>("Root/Close").onClick.Add(Bind<&StudyFinishPanel::CloseBtnCB>(this));
}

void StudyFinishPanel::Init(const StudyItemModel& model) {
    DataContral::Study().StudyFinish();
    const size_t gains = model.Attributes().size();
    Node& scroll = GetNode().Get(gains > 1 ? "Root/StudyItem2" : "Root/StudyItem");
    scroll.SetActive(true);
    const auto write = [&](size_t gain, const char* name, const char* value) {
        const int attribute = model.Attributes().at(gain);
        scroll.Get(name).Need<Label>().SetText(PASystem::GetAttributeName(attribute));
        scroll.Get(value).Need<Label>().SetText(PASystem::GetAttributeValueStr(attribute, model.Values().at(gain)));
    };
    // One gain must exist, as at(0) throws on an empty list; gains past the second aren't shown.
    write(0, "AttributeName", "AttributeValue");
    if (gains > 1) write(1, "AttributeName2", "AttributeValue2");
    else scroll.Get("Icon").Need<Image>().SetPicture(model.Icon());
}
