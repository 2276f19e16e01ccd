// The badge "something to do here": its first child shows while the bound place in the tree of red points counts above 0.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

#include <string>

class Label;

class RedPoint : public Component {
    COMPONENT(RedPoint, Component, ShowNum, InputNodeName)
public:
    bool ShowNum = false;                                // writes the count on it
    std::string InputNodeName;                           // bound from the start, unless code was faster

    void InitRedPoint(const std::string& name);
    void RefreshRedPoint(const std::string& name) { InitRedPoint(name); }
    bool State() const { return state; }
    void AddStateChangeEvt(Callback<bool> listener);     // told the state at once, if it is bound

    void OnMade() override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnStateChange(int count);

    bool state = false;
    std::string PointNodeName;
    Ref<Node> Icon;
    Ref<Label> Value;
    Listeners<bool> OnStateChangeEvt{"RedPoint"};
};
