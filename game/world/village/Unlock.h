// A building's ground. The hero pays its price by standing there; then the building rises.
// Paid so far is kept as a counter of the player under SaveKey().
#pragma once

#include "game/core/GameKey.h"
#include "game/world/village/Click.h"

class ADButton;
class Image;
class Label;

class Unlock : public Click {
    COMPONENT(Unlock, Click, BuildType, IsAD, ConsumeNum)
public:
    UnlockBuildType BuildType = UnlockBuildType::BoxShop;
    bool IsAD = false;                                   // ConsumeNum counts adverts instead of coins
    int ConsumeNum = 0;

    virtual std::string SaveKey() const { return GameKey::UnlockPad(BuildType); }
    int SaveNum() const;                                 // coins on their way here included
    int NeedNum() const { return ConsumeNum; }
    int RemainingNum() const { return SaveNum() == GameKey::Built ? 0 : NeedNum() - SaveNum(); }
    bool IsUnlock() const { return SaveNum() == GameKey::Built || SaveNum() - onTheWay >= NeedNum(); }

    void Init();                                         // any number of times, also while it is switched off
    void Reserve(int value);                             // so many coins are on their way
    void SetValue(int value);                            // so many more have arrived

    void OnCreate() override { FindReferences(); }
    void OnEnable() override;
    void OnStart() override { Init(); }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    virtual bool CanBeBuilt() const { return true; }     // by paying; the others were there from the start

private:
    void FindReferences();
    void RefreshState();
    void RefreshUI();
    void OnUnlock();
    void ShowAdvertOffer(bool isShown);
    void ADBtnCB();

    Ref<Node> uiTra, lockTra, unlockTra;
    Ref<Node> adShowTra;                                 // the offer; only on ground that is paid with adverts
    Ref<ADButton> adBtn;
    Vec3 showScale;
    Ref<Image> rangeImg, progressImg;
    Ref<Label> consumeText;
    int onTheWay = 0;
    bool referencesInitialized = false;
};
