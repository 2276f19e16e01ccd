// Fingers without any sense, as in a pocket or a child's hand: whatever they do, nothing may break and nothing be lost.
#pragma once

class Playtest;

void Fumble(Playtest& player, double minutes);           // an error of the game ends it, with what was touched before
