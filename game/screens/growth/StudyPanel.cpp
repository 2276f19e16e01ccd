/*
 * Builds the list of scrolls when the panel opens, with the currency bar raised above it
 * meanwhile. InitUI copies a hidden template for each model item, and the copy's StudyItem does
 * the rest. Close lowers the bar again, so Init and Close must pair up.
 */
#include "game/screens/growth/StudyPanel.h"

#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/ToolManager.h"
#include "game/core/tables/GrowthRows.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "game/screens/growth/StudyItem.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(StudyPanel)

void StudyPanel::Init() {
    BasePanel::Init();
    if (UIRoot::MainPanel) UIRoot::MainPanel->ShowCurrency();
    InitUI();
}

// The last scroll lies at the top, and the one to be read next in sight.
void StudyPanel::InitUI() {
    const StudyModel& model = DataContral::Study();
    Node& content = GetNode().Get("Root/Scroll View/Viewport/Content");
    Node &plain = content.Get("StudyItem"), &sealed = content.Get("StudyItem2");
    plain.SetActive(false);
    sealed.SetActive(false);
    Node* next = nullptr;
    // Walking from the last item down puts it first among the copies. The test i-- > 0 compares
    // before it counts down, so the unsigned index is never used after wrapping, even for an empty
    // list.
    for (size_t i = model.ItemList().size(); i-- > 0;) {
        StudyItemModel& item = *model.ItemList()[i];
        Node& row = Instantiate(item.Data().SpecialLV != 0 ? sealed : plain, &content);
        row.SetActive(true);
        // StudyItem2 is a StudyItem, so one lookup serves both templates.
        row.Need<StudyItem>().Init(item);
        if (item.ID() == model.GetLastUnlockID()) next = &row;
    }
    Scroll& scroll = At<Scroll>("Root/Scroll View");
    if (next) scroll.SetNormalisedPosition({0, 1 - ToolManager::GetScrollViewVerticalPosValue(*next, scroll, false)});
}

void StudyPanel::Close() {
    BasePanel::Close();
    if (UIRoot::MainPanel) UIRoot::MainPanel->HideCurrency();
}
