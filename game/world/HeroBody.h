// Whether the hero himself has come: not one of his companions, a foe or a shot.
#pragma once

class Collider;
class MainPlayer;

bool IsHero(const Collider& other);
MainPlayer* HeroOf(const Collider& other);               // none for anybody else
