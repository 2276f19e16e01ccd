/*
 * Draws one scroll as read, current or locked, and starts its study from the button. OnMade finds
 * the button; Init then binds the model, writes the gains through the virtual ShowGains and sets
 * the state marks. StudyItem2 replaces only the gain texts, so both kinds go through the same
 * Init. A started study closes the whole StudyPanel instead of redrawing the row.
 */
#include "game/screens/growth/StudyItem.h"

#include "engine/ui/Graphics.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/growth/PASystem.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "game/screens/growth/StudyPanel.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(StudyItem)
COMPONENT_TYPE(StudyItem2)

void StudyItem::OnMade() { Study = GetNode().Get("Current/Study").Need<BaseBuyButton>(); }

void StudyItem::Init(StudyItemModel& item) {
    Model = item;
    // The state is asked from the shared study model, so a running study bars the button.
    Study->SetCustomState([] { return !DataContral::Study().IsStudying(); });
    Study->SetCB(Bind<&StudyItem::StudyBtnCB>(this));
    Write("Point/ID", std::to_string(item.ID()));
    ShowGains();
    RefreshUI();
}

void StudyItem::Write(const char* label, const std::string& text) const { GetNode().Get(label).Need<Label>().SetText(text); }

void StudyItem::ShowGains() {
    if (Node* const icon = GetNode().Find("Icon")) icon->Need<Image>().SetPicture(Model->Icon());            // of one gain
    Write("Base/AttributeName", PASystem::GetAttributeName(Model->Attributes().at(0)));
    Write("Base/AttributeValue", PASystem::GetAttributeValueStr(Model->Attributes().at(0), Model->Values().at(0)));
}

void StudyItem2::ShowGains() {
    const auto gain = [this](size_t i) {
        const int attribute = Model->Attributes().at(i);
        return fmt::format("{0} <size=55><color=#00ff2a>+{1}", PASystem::GetAttributeName(attribute),
            PASystem::GetAttributeValueStr(attribute, Model->Values().at(i)));
    };
    Write("Base/Attribute1", gain(0));
    Write("Base/Attribute2", gain(1));
}

void StudyItem::RefreshUI() {
    const bool isRead = Model->IsUnlock(), isCurrent = Model->IsCurrent();
    // Locked is what is left over: neither read nor current.
    GetNode().Get("Lock").SetActive(!isRead && !isCurrent);
    GetNode().Get("Current").SetActive(isCurrent);
    GetNode().Get("Finish").SetActive(isRead);
    GetNode().Get("Point").Need<Image>().SetEnabled(isRead);
    GetNode().Get("Point/Progress").SetActive(isRead);
    // Time and price stand inside the Current node, so the other rows needn't fill them.
    if (!isCurrent) return;
    Write("Current/Study/Time", "时间:<color=#feec00>" + EngineExtension::ToTimeStrChinese(Model->StudyingTime()));
    Study->SetConsume(Model->ConsumeType(), float(Model->Consume()));
}

void StudyItem::StudyBtnCB() {
    // When the start is refused the panel stays open.
    if (DataContral::Study().TryStartStudy()) UIRoot::Close<StudyPanel>();
}
