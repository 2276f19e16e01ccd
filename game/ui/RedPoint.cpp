/*
 * Ties a dot to a named node of RedPointTree. InitRedPoint moves the callback to the new name and
 * draws the present count; OnStateChange then updates dot, number and listeners.
 */
#include "game/ui/RedPoint.h"

#include "engine/ui/Graphics.h"
#include "game/core/EngineExtension.h"
#include "game/core/RedPointTree.h"

COMPONENT_TYPE(RedPoint)

void RedPoint::OnMade() {
    Icon = GetNode().Child(0);
    Value = EngineExtension::Find<Label>(*Icon, "Num");
}

void RedPoint::OnCreate() {
    // A name already given through InitRedPoint wins over InputNodeName, and its dot isn't hidden
    // again.
    if (!PointNodeName.empty()) return;
    Icon->SetActive(false);
    if (!InputNodeName.empty()) InitRedPoint(InputNodeName);
}

void RedPoint::OnDestroy() { RedPointTree::Inst().RemoveCallBack(PointNodeName, Bind<&RedPoint::OnStateChange>(this)); }

void RedPoint::InitRedPoint(const std::string& name) {
    RedPointTree& tree = RedPointTree::Inst();
    if (!PointNodeName.empty()) tree.RemoveCallBack(PointNodeName, Bind<&RedPoint::OnStateChange>(this));
    PointNodeName = name;
    tree.AddCallBack(name, Bind<&RedPoint::OnStateChange>(this));
    OnStateChange(tree.GetRedPointCnt(name));
}

void RedPoint::OnStateChange(int count) {
    state = count > 0;
    Icon->SetActive(state);
    // 99 shows as it is, 100 as "99+".
    if (Value) Value->SetText(!ShowNum ? "" : count < 100 ? std::to_string(count) : "99+");
    OnStateChangeEvt(state);
}

void RedPoint::AddStateChangeEvt(Callback<bool> listener) {
    OnStateChangeEvt.Add(listener);
    // Once bound, a late listener hears the present state at once.
    if (!PointNodeName.empty()) listener(state);
}
