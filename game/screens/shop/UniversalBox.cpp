/*
 * Ties one draw box to its card: title, red point, draw buttons and the line that counts down to a
 * certain grade. OnMade finds the controls, Init gives them a model, and RefreshState follows that
 * model's StateChanged.
 */
#include "game/screens/shop/UniversalBox.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/RedPointNames.h"
#include "game/core/ResourcesConfig.h"
#include "game/screens/shop/ShopProbabilityPanel.h"
#include "game/ui/RedPoint.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(UniversalBox)

void UniversalBox::OnMade() {
    OnceBtn = GetNode().Get("Once").Need<Button>();
    GetNode().Get("Tip").Need<Button>().onClick.Add(Bind<&UniversalBox::TipBtnCB>(this));
    draws.Find(GetNode(), GetNode());
}

void UniversalBox::Init(ShopBoxModel& boxModel) {
    // Init may be called again with another box, so the old model has to stop calling this card
    // first.
    if (model) model->StateChanged.Remove(Bind<&UniversalBox::RefreshState>(this));
    model = boxModel;
    model->StateChanged.Add(Bind<&UniversalBox::RefreshState>(this));
    GetNode().Get("RedPoint").Need<RedPoint>().InitRedPoint(RedPointNames::ShopBox(model->BoxType(), model->BoxId()));
    GetNode().Get("Title").Need<Label>().SetText(model->Name());
    draws.Init(*model);
    RefreshState();
}

// How many draws are left until a certain grade comes.
void UniversalBox::RefreshState() {
    Label& pity = GetNode().Get("PityInfo").Need<Label>();
    pity.GetNode().SetActive(model->HasPity());
    if (!model->HasPity()) return;
    const Colour colour = DataContral::Config().GetGradeColor(model->PityGrade());
    // Scales a channel to 0..255 and rounds: 0.5 gives 128, written as 80 in the tag.
    const auto part = [](float value) { return int(value * 255 + 0.5f); };
    const std::string tag = fmt::format("<color=#{:02X}{:02X}{:02X}>", part(colour.r), part(colour.g), part(colour.b));
    // With a limit of 10 and a count of 3 the text promises the grade within 7 draws.
    pity.SetText(fmt::format("再抽 {0} 次必得 {1}{2}{3}</color>", model->PityLimit() - model->PityCount(), tag,
        EnumName(WeaponGradeNameType(model->PityGrade())), ShopProbabilityPanel::NounOf(*model)));
}

void UniversalBox::TipBtnCB() { UIRoot::Add<ShopProbabilityPanel>().Init(*model); }
