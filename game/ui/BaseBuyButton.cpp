/*
 * Shows a price on a button and lets it be pressed only while CanUnlock holds. A new price, a new
 * condition, enabling or a change in one of the price's currencies leads to RefreshUI, which
 * redraws the cost rows. A tap asks CanUnlock again, pays if AutoPay is on, and then calls the
 * owner.
 */
#include "game/ui/BaseBuyButton.h"

#include "engine/ui/Controls.h"
#include "engine/ui/Canvas.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/WorldModel.h"

COMPONENT_TYPE(BaseBuyButton)

using EngineExtension::ToNumString;

// Before any owner can listen: the price is paid first, then the owner hears of it.
void BaseBuyButton::OnMade() {
    Btn = GetNode().Need<Button>();
    ConsumeList = GetNode().Get("ConsumeList");
    Btn->onClick.Add(Bind<&BaseBuyButton::BtnCB>(this));
}

void BaseBuyButton::OnEnable() {
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&BaseBuyButton::OnCurrencyChange>(this));
    RefreshUI();
}

void BaseBuyButton::OnDisable() { EvtDispatcher::RemoveListener(Events::OnCurrencyChange, Bind<&BaseBuyButton::OnCurrencyChange>(this)); }

void BaseBuyButton::OnCurrencyChange(const EvtArgs& args) {
    if (std::ranges::count(cost.Types, int(args.Get<CurrencyType>(0)))) RefreshUI();
}

void BaseBuyButton::SetConsume(CurrencyType type, float num) {
    CurrencyCost single;
    single.Add(type, num);
    SetConsume(single);
}

void BaseBuyButton::SetConsume(const CurrencyCost& value) {
    cost = {};
    // Pairs are added up to the shorter list, so three types with two amounts give two entries.
    for (size_t i = 0; i < std::min(value.Types.size(), value.Nums.size()); i++) cost.Add(value.Types[i], value.Nums[i]);
    RefreshUI();
}

void BaseBuyButton::SetCustomState(std::function<bool()> state) {
    CustomState = std::move(state);
    RefreshUI();
}

// The world is asked for first, so without one the price isn't checked. No custom condition counts
// as fulfilled.
bool BaseBuyButton::CanUnlock() const { return DataContral::HasWorld() && cost.CanPay() && (!CustomState || CustomState()); }

void BaseBuyButton::RefreshUI() {
    Btn->SetInteractable(CanUnlock());
    const std::vector<Node*> items = EngineExtension::CloneRows(ConsumeList->Get("ConsumeItem"), int(cost.Types.size()));
    // CloneRows gives one row for each currency, so both lists share the index; a price of nothing
    // hides the whole list.
    for (size_t i = 0; i < cost.Types.size(); i++) ShowCost(*items[i], CurrencyType(cost.Types[i]), cost.Nums[i]);
    ConsumeList->SetActive(!cost.Types.empty());
}

void BaseBuyButton::ShowCost(Node& item, CurrencyType type, float num) const {
    const WorldModel& world = DataContral::CurrentWorld();
    const bool isShort = !world.IsCurrencyEnough(type, num);
    Label& label = item.Need<Label>();
    std::string text = ToNumString(num);
    if (NumDisplayType == CurrencyNumDisplayType::RequiredAndCurrent) {
        // Only the price turns red here, by a tag inside the text, since the label's colour would
        // also tint the amount owned. With RedColor {1, 0, 0, 1} the tag reads #FF0000FF.
        if (ChangeNumColor && isShort) {
            const auto part = [](float value) { return int(value * 255 + 0.5f); };
            const Colour& red = RedColor;
            text = fmt::format("<color=#{:02X}{:02X}{:02X}{:02X}>{}</color>", part(red.r), part(red.g), part(red.b), part(red.a), text);
        }
        // White is set again on purpose: the row is reused and may still be red from an earlier
        // refresh.
        text += "/" + ToNumString(world.GetCurrency(type));
    } else if (ChangeNumColor) label.colour = isShort ? RedColor : Colour{1, 1, 1, 1};
    label.SetText(text);
    if (Image* icon = EngineExtension::Find<Image>(item, "CurrencyIcon")) icon->SetPicture(DataContral::Config().GetCurrencyIcon(type));
}

void BaseBuyButton::BtnCB() {
    if (!CanUnlock()) return;                            // two fingers, and money for one
    // Pays through a copy, so cost stays as shown whatever Pay does to its own object.
    if (AutoPay) CurrencyCost(cost).Pay();
    CB();
}
