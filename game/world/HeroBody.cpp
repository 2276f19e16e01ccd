/*
 * Tells by its layer whether a collider is the hero's, then searches its parents for the
 * MainPlayer.
 */
#include "game/world/HeroBody.h"

#include "engine/physics/Physics.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"

bool IsHero(const Collider& other) { return other.GetNode().Layer() == Const::PlayerLayerIndex; }
MainPlayer* HeroOf(const Collider& other) { return IsHero(other) ? other.GetNode().GetInParents<MainPlayer>() : nullptr; }
