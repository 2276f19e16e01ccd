// What the game asks from its service at the start: the redeem codes.
#pragma once

namespace RemoteConfigHandler {
void Init();                                             // doesn't wait for the answer
}
