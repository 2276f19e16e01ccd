#include "game/core/effects/Pool_Sound.h"

COMPONENT_TYPE(Pool_Sound)

void Pool_Sound::OnCreate() {
    inst = this;
    GetNode().SurviveScenes();
}

// A sound outlives the scene that it began in.
Node* Pool_Sound::GetResources(const std::string& name) { return inst ? &inst->Spawn(name, &inst->GetNode()) : nullptr; }

void Pool_Sound::RemoveResources(Node* node) {
    if (inst && node) inst->Despawn(*node);
}
