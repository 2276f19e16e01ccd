/*
 * Draws one blessing out of BuffModel and wakes it, for free or after an advert. Init ties the
 * item to a place in the model's list and has to come before Refresh or SetFreeAvailable, since
 * both read the owner. Refresh then runs on the listener added in Init as well as after each tap.
 */
#include "game/screens/goals/BuffItem.h"

#include "engine/ui/Controls.h"
#include "game/core/GameSupport.h"
#include "game/core/NumberTexts.h"
#include "game/core/tables/WorldRows.h"
#include "game/goals/BuffModel.h"
#include "game/ui/ADButton.h"

#include <fmt/format.h>

COMPONENT_TYPE(BuffItem)

void BuffItem::OnMade() {
    GetNode().Get("ADButton").Need<Button>().onClick.Add(Bind<&BuffItem::ADButtonBtnCB>(this));
    GetNode().Get("Free").Need<Button>().onClick.Add(Bind<&BuffItem::FreeBtnCB>(this));
}

void BuffItem::Init(BuffModel& blessings, int itemIndex) {
    owner = blessings;
    index = itemIndex;
    GameSupport::AddListener_FreeUpdate(Bind<&BuffItem::Refresh>(this));
    Refresh();
}

void BuffItem::Refresh() {
    const BuffItemModel& model = owner->Items()[size_t(index)];
    const Node& charm = GetNode();
    const auto write = [&charm](const char* label, const std::string& text) { charm.Get(label).Need<Label>().SetText(text); };
    write("Name", model.Data.Name);
    write("Info", model.Data.Info);
    write("Value", EngineExtension::ToPercentageString(model.Value()));
    // Below the highest level this reads like 3/5, progress first and then what one level needs.
    // At the highest level the whole bar is hidden further down.
    write("Progress/ProgressScale", model.IsMax() ? "Max" : fmt::format("{0}/{1}", model.LevelProgress(), model.Data.OneLevelNum));
    write("Progress/Lv", std::to_string(model.DisplayLevel()));
    write("TimeBG/Time", EngineExtension::ToTimeStr(model.RemainingTime()));
    charm.Get("Progress/ProgressValue").Need<Image>().SetFillAmount(model.Progress());
    charm.Get("Progress").SetActive(!model.IsMax());
    charm.Get("Max").SetActive(model.IsMax());
    // An active blessing shows its time and neither button; an idle one shows one button, chosen
    // by freeAvailable.
    charm.Get("ADButton").SetActive(!model.IsActive() && !freeAvailable);
    charm.Get("Free").SetActive(!model.IsActive() && freeAvailable);
    charm.Get("TimeBG").SetActive(model.IsActive());
}

void BuffItem::SetFreeAvailable(bool isFree) {
    freeAvailable = isFree;
    Refresh();
}

void BuffItem::FreeBtnCB() {
    owner->Activate(index);
    Refresh();
}

// The blessing comes even if the charm is gone by then.
void BuffItem::ADButtonBtnCB() {
    BuffModel& blessings = *owner;
    const std::string place = fmt::format("Buff_{0}", blessings.Items()[size_t(index)].Data.ID);
    // The model and the index are captured on their own and the callback is tied to the model, so
    // waking the blessing doesn't need this item. The item is held by a Ref and redrawn if it
    // still exists.
    const auto answer = [&blessings, i = index, self = Ref<BuffItem>(this)](bool hasWatched) {
        if (hasWatched) blessings.Activate(i);
        if (self) self->Refresh();
    };
    GetNode().Get("ADButton").Need<ADButton>().ShowRewardAD(place, {&blessings, answer});
}
