// Where the game will ask its service for redeem codes at the start. There is no service yet: nothing is asked.
#pragma once

namespace RemoteConfigHandler {
void Init();
}
