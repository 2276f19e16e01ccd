/*
 * Lends things by name through static calls on the one pool in inst, and sets up the number tips
 * for ShowTip: SpawnTip fetches the node, PlaceTip sizes it and puts it on the screen.
 */
#include "game/core/effects/Pool_OBJ.h"

#include "game/ui/UIRoot.h"

COMPONENT_TYPE(Pool_OBJ)

void Pool_OBJ::OnCreate() {
    inst = this;
    GetNode().SurviveScenes();
}

Node* Pool_OBJ::GetResources(const std::string& name, Node* parent) { return inst ? &inst->Spawn(name, parent) : nullptr; }

Node* Pool_OBJ::GetResources(const std::string& name, float scale) {
    Node* node = GetResources(name, nullptr);
    if (node) node->SetLocalScale(Vec3::One() * scale);
    return node;
}

void Pool_OBJ::RemoveResources(Node* node) {
    if (inst && node) inst->Despawn(*node);
}

Node* Pool_OBJ::SpawnTip(UITipType type) {
    // Indexed by UITipType, so both must keep the same order: Recovery is 3 and takes the last
    // name.
    static constexpr const char* names[]{"UITip_Exp", "UITip_Attack", "UITip_CritAttack", "UITip_Recover"};
    return UIRoot::Inst() ? GetResources(names[int(type)], UIRoot::Inst()->Root()) : nullptr;
}

void Pool_OBJ::PlaceTip(Node& tip, Vec3 worldPos, float scale) {
    tip.SetLocalScale(Vec3::One() * scale);
    // Needs a UIRoot; ShowTip gets this far only when SpawnTip has found one.
    tip.SetPosition(UIRoot::Inst()->GetUIPos(worldPos));
}
