/*
 * Lends and takes back scene effects through the pool in inst, and shows text tips on the UI root;
 * without a pool or screens it does nothing.
 */
#include "game/core/effects/VFX.h"

#include "engine/ui/Graphics.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(VFX)

Node* VFX::GetResources(const std::string& name, Node* parent) { return inst ? &inst->Spawn(name, parent) : nullptr; }

void VFX::RemoveResources(Node* node) {
    if (inst && node) inst->Despawn(*node);
}

void VFX::ShowTip(const std::string& text, Vec3 worldPos) {
    const UIRoot* const screens = UIRoot::Inst();
    Node* const tip = screens ? GetResources("UITip", screens->Root()) : nullptr;
    if (!tip) return;
    tip->Get("Tip/Text").Need<Label>().SetText(text);
    // A pooled tip may come back with another scale.
    tip->SetLocalScale(Vec3::One());
    tip->SetPosition(screens->GetUIPos(worldPos));
}
