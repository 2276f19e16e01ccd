#include "game/online/RemoteConfigHandler.h"

void RemoteConfigHandler::Init() {}
