// Plays the show of one event: its effects, its sound, its volley.
#pragma once

#include "engine/time/Routine.h"
#include "game/combat/CombatActionShow.h"

namespace CombatActionShowPlayback {
void Play(const CombatActionShow* show, const CombatActionShowContext& context);

void PlayEffects(const std::vector<CombatFx>& effects, const CombatActionShowContext& context);
void PlayEffect(const CombatFx& fx, const CombatActionShowContext& context);
void PlaySfx(const std::string& sfxName);
void Fire(const ShotPattern& shot, const CombatActionShowContext& context);
void SpawnProjectile(const ShotPattern& shot, const CombatActionShowContext& context, int index, int count);
Vec3 ResolveAimPosition(const ShotPattern& shot, const CombatActionShowContext& context, Vec3 start, Quat startRotation);
}

// Finds where projectiles leave a weapon or a foe: the node "ShootPoint", or "shoot" as models name it.
namespace CombatShootPointUtility {
inline constexpr const char* ShootPointName = "ShootPoint", *ModelShootPointName = "shoot";
Node* FindShootPoint(Node* root);
// Without such a node the root itself, with one warning a root.
Node* Resolve(Node* root, bool warnWhenMissing);

struct Cache { Ref<Node> root, point; bool isResolved = false; };
Node* ResolveCached(Node* root, Cache& cache, bool warnWhenMissing);
}
