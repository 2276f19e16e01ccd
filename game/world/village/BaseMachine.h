// A building whose bubble carries one button. templates/world/Machine is its sign. Only the hero's body opens it.
#pragma once

#include "engine/object/Node.h"
#include "game/core/EvtDispatcher.h"

class Button;
class MainPlayer;

class BaseMachine : public Component {
    COMPONENT(BaseMachine, Component)
public:
    Vec3 Pos() const { return GetNode().Position(); }
    virtual bool IsUnlock() const { return false; }
    virtual void Init();                                 // by the scene, once the save is loaded; also while it is switched off
    virtual Routine IReleaseResources();
    virtual void Unlock() {}                             // it has become so by a level of the hero

    void OnMade() override;
    void OnEnable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    virtual void ClickBtnCB() {}
    virtual bool MayOpen() const { return true; }
    virtual void ContactEnterCB() {}
    virtual void ContactExitCB() {}
    void Offer();                                        // to a hero who stands there, if it may open
    Ref<Node> Model, ShowUITra;

private:
    void OnGetButton() { ClickBtnCB(); }
    void OnPlayerExpUP();
    bool isHeroThere = false;
};
