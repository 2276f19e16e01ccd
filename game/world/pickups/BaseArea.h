// A pile of jade: pieces lie in a grid until the hero stands here and takes them, the uppermost first. Each is worth some gold.
#pragma once

#include "engine/object/Node.h"
#include "game/world/village/Click.h"

class BaseArea : public Click {
    COMPONENT(BaseArea, Click)
public:
    virtual void Init();                                 // what lay here before lies here again
    virtual int MaxNum() const { return 999; }
    int Num() const { return int(Meats.size()); }
    bool IsFull() const { return Num() >= MaxNum(); }

    void CreatMeat(bool isInit);                         // a new piece: in its place at once, or brought there
    Node* Remove();                                      // the uppermost flies to the hero; none when there is none
    Vec3 TargetPos(int index) const;                     // of the piece at that place in the pile

    void OnMade() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    virtual int SaveNum() const { return 0; }            // this one is forgotten with the scene
    virtual void CreatMove(Node&, Callback<>) {}         // brings a piece to the pile, and tells when it is there
    virtual void ChackCapacity() {}                      // after every change

private:
    void Add(Node& item);
    void AddFast(Node& item);
    void RemoveMove(Node& item);
    Ref<Node> StartPoint, CreatPoint;                    // the corner of the grid; where pieces come out
    std::vector<Ref<Node>> Meats;
};
