/*
 * Keeps the open panels in m_currentUI, in opening order, and makes, layers, shows and closes them
 * by type. Open returns the panel that is already there, brings back the kept toast or builds one
 * from its template. ClosePanel takes it off the list, works out anew whether the player is held
 * and, back at the HUD, starts one waiting action. Apart from that it fades the mask, turns world
 * and screen points into UI places, and keeps at most one popup picture open.
 */
#include "game/ui/UIRoot.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Touches.h"
#include "game/actors/MainPlayer.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/SceneControl.h"
#include "game/ui/BasePanel.h"
#include "game/ui/TipPanel.h"
#include "game/world/FreeControl.h"

#include <array>

COMPONENT_TYPE(UIRoot)

namespace {
constexpr int LayerStep = 3;                             // leaves two orders for the canvases of a panel itself
constexpr int FirstFixedLayer = 990;                     // tutorial, money bar, loading and consent lie from here on

// While one of these, or of a type derived from them, is the only thing open, the hero goes on.
constexpr std::array<std::string_view, 6> NeverPausing{"MainPanel", "UpGradePanel", "TutorialPanel", "TipPanel", "ADPanel", "LoadPanel"};

bool IsExcludedFromPlayerPause(const BasePanel& panel) {
    // Walks up the base types, so a panel derived from a listed one is excluded too.
    for (const ComponentType* type = &panel.Type(); type; type = type->base)
        if (std::find(NeverPausing.begin(), NeverPausing.end(), type->name) != NeverPausing.end()) return true;
    return false;
}

bool IsExactly(const BasePanel& panel, std::string_view type) { return panel.Type().name == type; }
}

void UIRoot::OnCreate() {
    inst = this;
    GetNode().SurviveScenes();
    root = GetNode().Find("Root");
    effect = GetNode().Find("Effect");
    mask = GetNode().Find("Mask");
}

UIRoot& UIRoot::Need() {
    if (UIRoot* screens = Inst()) return *screens;
    throw InvalidOperation("There is no UIRoot to open a panel.");
}

// ---------------------------------------------------------------------------------------------------- panels

BasePanel* UIRoot::FindPanel(const ComponentType& type) const {
    // Compares the type itself: an open panel of a derived type isn't found. References whose
    // panel is gone are skipped.
    for (const Ref<BasePanel>& panel : m_currentUI) if (panel && &panel->Type() == &type) return panel.Get();
    return nullptr;
}

// Layers only grow, so after hundreds of openings the open panels move down again, in their order.
int UIRoot::NextLayer() {
    // At 984 the next layer is 987. The call after that would reach 990, so three open panels get
    // 3, 6 and 9 and the new one 12. Panels in the fixed range keep their layers.
    if (currentUILayer + LayerStep >= FirstFixedLayer) {
        currentUILayer = 0;
        for (const Ref<BasePanel>& panel : m_currentUI)
            if (panel && panel->GetCurrentSortLayer() < FirstFixedLayer) panel->SetCurrentSortLayer(currentUILayer += LayerStep);
    }
    return currentUILayer += LayerStep;
}

BasePanel& UIRoot::Add(std::string_view panel) {
    if (const ComponentType* type = ComponentType::Find(panel)) return Need().Open(*type);
    throw MissingReference("There is no panel " + std::string(panel) + ".");
}

BasePanel& UIRoot::Open(const ComponentType& type) {
    // A panel that is open already is only shown again: it keeps its layer and its place in the
    // list, and plays no entrance.
    if (BasePanel* open = FindPanel(type)) {
        open->Show();
        return *open;
    }
    if (&type == &TipPanel::StaticType() && cachedTipPanel) {
        // The cache is emptied as the toast goes back into use. It needs a new layer, or panels
        // opened since its last showing would cover it.
        BasePanel& toast = *std::exchange(cachedTipPanel, nullptr);
        toast.SetCurrentSortLayer(NextLayer());
        m_currentUI.push_back(toast);
        ShowFirst(toast);
        return toast;
    }
    return CreateAndRegisterPanel(type);
}

BasePanel& UIRoot::CreateAndRegisterPanel(const ComponentType& type) {
    const std::string name(type.name);
    const AssetPackageManager* package = AssetPackageManager::Inst.Get();
    std::shared_ptr<const Template> source;
    // A panel the package calls remote comes from there alone; if it can't be had, the local
    // template is not tried.
    if (package && package->IsRemoteUITemplate(name)) {
        source = package->TryGetUITemplate(name);
        if (!source) throw InvalidOperation("远程面板 Template 未能加载：" + name);
    } else source = Template::Load("panels/" + name);
    if (!source) throw MissingReference("There is no panel " + name + ".");

    Node& node = Instantiate(*source, root.Get());
    BasePanel* panel = static_cast<BasePanel*>(FindComponentOf(node, type));
    if (!panel) {
        ::Destroy(node);
        throw MissingReference("The template of " + name + " has no such component.");
    }
    // -1 means that the panel brings no layer of its own. One that does, such as a fixed layer
    // from 990 on, keeps it and uses up no number here.
    if (panel->GetCurrentSortLayer() == -1) panel->SetCurrentSortLayer(NextLayer());
    node.SetLayer(GetNode().Layer(), true);
    Canvas& canvas = node.GetOrAdd<Canvas>();
    canvas.overridesSorting = true;
    canvas.order = panel->GetCurrentSortLayer();
    // Entered before Init, so that an Add of the same type from within Init finds this panel and
    // doesn't build a second one.
    m_currentUI.push_back(*panel);
    FreeControl::RegisterShowOutlineViews(node);
    try {
        panel->Init();
        ShowFirst(*panel);
    } catch (...) {                                      // half a panel would hold the player for ever
        std::erase_if(m_currentUI, [&](const Ref<BasePanel>& each) { return each == panel; });
        ::Destroy(node);
        // Init or Show may have made the player wait for this panel, so the hold is worked out
        // again without it.
        RefreshPlayerPauseState();
        throw;
    }
    return *panel;
}

void UIRoot::ShowFirst(BasePanel& panel) {
    panel.PlayEnterAnimation();
    panel.Show();
}

bool UIRoot::HasSheet() {
    return Inst() && std::ranges::any_of(Inst()->m_currentUI, [](const Ref<BasePanel>& panel) { return panel && panel->HasSheet(); });
}

void UIRoot::Close(const BasePanel& panel) { if (Inst()) Inst()->ClosePanel(panel.Type()); }

void UIRoot::ClosePanel(const ComponentType& type) {
    BasePanel* panel = FindPanel(type);
    if (!panel) return;
    // Off the list before it is closed or destroyed, so whatever that calls no longer finds it.
    // Dead references go as well, since ChackIsMainPanel counts entries.
    std::erase_if(m_currentUI, [&](const Ref<BasePanel>& each) { return !each || each == panel; });
    // The toast is hidden and kept, not destroyed; Open takes it from the cache next time.
    if (panel->Type().Is(TipPanel::StaticType())) {
        panel->Close();
        panel->Hide();
        cachedTipPanel = static_cast<TipPanel*>(panel);
    } else panel->Destroy();
    RefreshPlayerPauseState();
    if (!ChackIsMainPanel()) return;
    EvtDispatcher::Trigger(Events::OnBackMainPanel);
    Log::Info("Back!");
    FinishBackEvts();
}

void UIRoot::RefreshPlayerPauseState() {
    auto* player = dynamic_cast<MainPlayer*>(BasePlayer::Inst());
    if (!player || !Inst()) return;
    // Worked out afresh from the whole list, so nobody has to pair a hold with a release. Outside
    // the main scene it is always released.
    bool holds = false;
    if (SceneControl::CurrentScene == SceneType::MainScene)
        for (const Ref<BasePanel>& panel : Inst()->m_currentUI)
            if (panel && panel->GetNode().IsActive() && !IsExcludedFromPlayerPause(*panel)) holds = true;
    player->SetPauseSource(PlayerPauseSource::UI, holds);
}

// ---------------------------------------------------------------------------------------------------- back at the HUD

bool UIRoot::ChackIsMainPanel() const {
    if (!canShowPanel) return false;
    // Size and order both count: the HUD alone, or two entries with the tutorial as the second.
    if (m_currentUI.size() == 1) return IsExactly(*m_currentUI[0], "MainPanel");
    return m_currentUI.size() == 2 && IsExactly(*m_currentUI[1], "TutorialPanel");
}

void UIRoot::AddBackEvts(Callback<> action) {
    if (ChackIsMainPanel()) action();
    else BackEvts.push_back(std::move(action));
}

void UIRoot::SetCanShowPanel(bool can) {
    canShowPanel = can;
    // Actions may have gathered while panels were forbidden, and no closing panel would start them
    // now.
    if (Inst() && Inst()->ChackIsMainPanel()) Inst()->FinishBackEvts();
}

void UIRoot::FinishBackEvts() { if (!BackEvts.empty()) StartRoutine(IFinishBackEvts()); }

Routine UIRoot::IFinishBackEvts() {
    // A frame passes first, in which the closing code may open another panel. Then the player
    // isn't back after all and the actions stay queued.
    co_await NextFrame();
    if (!ChackIsMainPanel()) co_return;
    // Callbacks that have become empty are dropped, so they don't use up this return.
    std::erase_if(BackEvts, [](const Callback<>& action) { return !action; });
    if (BackEvts.empty()) co_return;
    const Callback<> action = std::move(BackEvts.front());
    // Taken off the queue before it runs, so an action that opens and closes a panel can't start
    // itself again. The others wait for the next return.
    BackEvts.pop_front();
    action();
}

// ---------------------------------------------------------------------------------------------------- places

Vec3 UIRoot::GetUIPos(Vec3 worldPos) const {
    const Camera* const camera = Camera::Main();
    const Vec3 seen = camera ? camera->WorldToScreen(worldPos) : worldPos;
    return ScreenToUI({seen.x, seen.y});
}

Vec3 UIRoot::ScreenToUI(Vec2 screenPoint) const {
    Vec3 place;
    // Without a root, or when the point can't be placed on it, the screen point itself is returned
    // with z 0.
    return root && Screen::ToWorldOnRect(*root, screenPoint, place) ? place : Vec3{screenPoint.x, screenPoint.y, 0};
}

void UIRoot::SetMask(float alpha, float seconds, Callback<> action) {
    if (!mask) return action();
    mask->SetActive(true);
    const bool isClear = alpha <= 0;
    // An earlier fade to clear would otherwise end during this one and switch the mask off.
    Tweens::StopAll(*mask);
    Tweens::Fade(*mask, alpha, seconds).SetEase(Ease::Linear).SetRealTime().OnComplete({this, [this, isClear, action] {
        if (isClear) mask->SetActive(false);
        action();
    }});
}

void UIRoot::AdjustUIScale(float scale) { Screen::SetUnitScale(scale); }

// ---------------------------------------------------------------------------------------------------- small popups

void UIRoot::PopupToggle::SetVisible(bool visible) const {
    if (popupImage) popupImage->GetNode().SetActive(visible);
    onVisibilityChanged(visible);
}

void UIRoot::RegisterPopupToggle(Button* triggerButton, Image* popupImage, Callback<bool> onVisibilityChanged) {
    if (!triggerButton || !popupImage) return Log::Error("注册临时弹出 UI 失败：按钮和目标 Image 均不能为空。");
    // A button has one registration at most; a new one replaces the old and hides its picture.
    UnregisterPopupToggle(triggerButton);
    std::erase_if(PopupToggleRegistrations, [](const auto& each) { return !each->IsValid(); });              // their screens are closed
    // Held by pointer, because the click binding keeps the toggle's address and the vector may
    // move its entries as it grows.
    PopupToggle& toggle = *PopupToggleRegistrations.emplace_back(std::make_unique<PopupToggle>());
    toggle.triggerButton = triggerButton, toggle.popupImage = popupImage, toggle.owner = this;
    toggle.onVisibilityChanged = std::move(onVisibilityChanged);
    triggerButton->onClick.Add(Bind<&PopupToggle::Toggle>(&toggle));
    toggle.SetVisible(false);
}

void UIRoot::UnregisterPopupToggle(Button* triggerButton) {
    const auto isIts = [&](const auto& each) { return triggerButton && each->triggerButton == triggerButton; };
    const auto found = std::ranges::find_if(PopupToggleRegistrations, isIts);
    if (found == PopupToggleRegistrations.end()) return;
    // Moved out of the list but kept alive to the end of the method: the binding must still be
    // removed and the listener told, and that listener may change the list.
    const std::unique_ptr<PopupToggle> toggle = std::move(*found);
    PopupToggleRegistrations.erase(found);
    triggerButton->onClick.Remove(Bind<&PopupToggle::Toggle>(toggle.get()));
    if (CurrentPopupToggle == toggle.get()) CurrentPopupToggle = nullptr;
    toggle->SetVisible(false);
}

void UIRoot::CloseCurrentPopup() {
    // Cleared before the listener hears of it, so a listener that closes popups itself finds none
    // open.
    if (PopupToggle* toggle = std::exchange(CurrentPopupToggle, nullptr).Get()) toggle->SetVisible(false);
}

void UIRoot::TogglePopup(PopupToggle& toggle) {
    if (!toggle.IsValid()) return;
    // Noted before closing, which clears CurrentPopupToggle. The button of the open popup only
    // closes it; another button closes it and opens its own.
    const bool wasOpen = CurrentPopupToggle == &toggle;
    CloseCurrentPopup();
    if (wasOpen) return;
    CurrentPopupToggle = &toggle;
    toggle.SetVisible(true);
}

void UIRoot::OnFrameEnd() {
    const PopupToggle* toggle = CurrentPopupToggle.Get();
    if (!toggle) return;
    // The picture may also be hidden or destroyed from elsewhere; the listener is still told that
    // it closed.
    if (!toggle->IsValid() || !toggle->popupImage->GetNode().IsActive()) return CloseCurrentPopup();
    const Node &trigger = toggle->triggerButton->GetNode(), &popup = toggle->popupImage->GetNode();
    // A press on the trigger is left to its click. Closing here as well would let that click open
    // the popup again.
    for (const Touches::Down& each : Touches::NewDowns())
        if (!Screen::Contains(trigger, each.point) && !Screen::Contains(popup, each.point)) return CloseCurrentPopup();
}
