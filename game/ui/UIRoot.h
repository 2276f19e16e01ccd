// The root of all screens. It opens and closes panels by their type, and outlives every scene.
//
//     UIRoot::Add<RewardPanel>().ShowRewards(list);
//     UIRoot::Close<RewardPanel>();
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"

#include <deque>

class BasePanel;
class Button;
class Image;
class MainPanel;
class TipPanel;

class UIRoot : public Component {
    COMPONENT(UIRoot, Component)
public:
    static UIRoot* Inst() { return inst.Get(); }         // none while there are no screens
    static inline Ref<::MainPanel> MainPanel;            // set by the HUD itself

    // The open panel of exactly this type, or a new one.
    template <class T> static T& Add() { return static_cast<T&>(Need().Open(T::StaticType())); }
    template <class T> static void Close() { if (Inst()) Inst()->ClosePanel(T::StaticType()); }
    static void Close(const BasePanel& panel);
    template <class T> static T* Get() { return Inst() ? static_cast<T*>(Inst()->FindPanel(T::StaticType())) : nullptr; }
    // By the name of its type, for those who needn't know it: Add("ShopPanel").
    static BasePanel& Add(std::string_view panel);
    const std::vector<Ref<BasePanel>>& Panels() const { return m_currentUI; }          // in opening order
    static bool HasSheet();                              // one of them has

    Node* Root() const { return root.Get(); }            // what panels and numbers lie under
    Node* Effect() const { return effect.Get(); }        // above all panels
    Vec3 GetUIPos(Vec3 worldPos) const;                  // where a place of the world is seen, for a node under Root()
    Vec3 ScreenToUI(Vec2 screenPoint) const;

    static void RefreshPlayerPauseState();               // an open panel holds the player

    // Back at the HUD: nothing lies over it, or only the tutorial.
    bool ChackIsMainPanel() const;
    // Runs now, or when the player is back at the HUD: one a return. Goes with its owner.
    void AddBackEvts(Callback<> action);
    static bool CanShowPanel() { return canShowPanel; }
    static void SetCanShowPanel(bool can);               // false: the player never counts as back at the HUD

    // A button that shows and hides a picture; a press anywhere else hides it too.
    void RegisterPopupToggle(Button* triggerButton, Image* popupImage, Callback<bool> onVisibilityChanged = {});
    void UnregisterPopupToggle(Button* triggerButton);

    void SetMask(float alpha, float seconds, Callback<> action = {});        // darkens the world, on real time
    static void AdjustUIScale(float scale);

    void OnCreate() override;
    void OnFrameEnd() override;

private:
    struct PopupToggle : Object {
        Ref<Button> triggerButton;
        Ref<Image> popupImage;
        Callback<bool> onVisibilityChanged;
        UIRoot* owner = nullptr;
        void Toggle() { owner->TogglePopup(*this); }
        bool IsValid() const { return triggerButton && popupImage; }
        void SetVisible(bool visible) const;
    };

    static UIRoot& Need();
    BasePanel& Open(const ComponentType& type);
    BasePanel& CreateAndRegisterPanel(const ComponentType& type);
    void ShowFirst(BasePanel& panel);
    void ClosePanel(const ComponentType& type);
    BasePanel* FindPanel(const ComponentType& type) const;
    int NextLayer();
    void FinishBackEvts();
    Routine IFinishBackEvts();
    void TogglePopup(PopupToggle& toggle);
    void CloseCurrentPopup();

    static inline Ref<UIRoot> inst;
    static inline bool canShowPanel = true;
    Ref<Node> root, effect, mask;
    std::vector<Ref<BasePanel>> m_currentUI;
    Ref<TipPanel> cachedTipPanel;                        // closed, kept for the next toast
    int currentUILayer = 0;
    std::deque<Callback<>> BackEvts;
    std::vector<std::unique_ptr<PopupToggle>> PopupToggleRegistrations;
    Ref<PopupToggle> CurrentPopupToggle;
};
