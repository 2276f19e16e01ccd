// What every screen derives from. Its template "panels/NAME" is named after its class.
//
// In the order in which they run: OnCreate finds the widgets, Init binds them, the opener's own call (ShowRewards, ...) fills
// them. CloseBtnCB asks the root to close the panel; Close then unbinds and saves.
#pragma once

#include "engine/object/Node.h"

class BasePanel : public Component {
    COMPONENT(BasePanel, Component, IsSave)
public:
    bool IsSave = true;                                  // closing it saves the game

    virtual int GetCurrentSortLayer() const { return currentSortLayer; }
    void SetCurrentSortLayer(int layer);
    bool HasSheet() const { return hasSheet; }           // beside which the game is seen in a wide window
    virtual void Init();                                 // once, when it is in its place
    virtual void PlayEnterAnimation();
    virtual void CloseBtnCB();                           // its cross: asks the root to close it
    virtual void Close();                                // once, before it goes
    virtual void Destroy();                              // only for the root of the panels: use UIRoot::Close
    virtual void Hide();
    virtual void Show();

    void OnEnable() override;
    void OnDisable() override;

protected:
    // A widget by its path; an error when the template has none: At<Button>("Root/Close").
    template <class T> T& At(std::string_view path) const { return GetNode().Get(path).template Need<T>(); }
    bool HasEnterAnimation() const;
    void StopTouches();                                  // from when its end begins

private:
    int currentSortLayer = -1;                           // none yet
    bool hasSheet = false;
};

// A window over the dimmed game: "BackGround" fades in, "Root" opens with a bounce and shrinks away. All on real time.
class PopUpPanel : public BasePanel {
    COMPONENT(PopUpPanel, BasePanel)
public:
    void Init() override;
    void Destroy() override;
};

// A page that slides up from the lower edge, on game time.
class BottomPanel : public BasePanel {
    COMPONENT(BottomPanel, BasePanel)
public:
    void Init() override;
    void Close() override;
    void Destroy() override;
    void Show() override;
    virtual float ShowScale() const { return 0.5f; }     // of the screen's height, where it comes from
    virtual void BackGroundBtnCB() {}

private:
    float HiddenY() const;
    Ref<class Button> BackGroundBtn;
};
