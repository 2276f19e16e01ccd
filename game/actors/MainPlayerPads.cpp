// The hero on ground that takes his gold, or gives him something.
#include "game/actors/MainPlayer.h"

void MainPlayer::TriggerEnter(Click&) { TriggerExit(); }
void MainPlayer::TriggerExit() {}
