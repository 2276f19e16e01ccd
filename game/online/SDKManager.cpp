#include "game/online/SDKManager.h"

#include "engine/object/Scene.h"

SDKManager* SDKManager::Inst() { return Scenes::Find<SDKManager>(); }
void SDKManager::Init() {}
bool SDKManager::IsReadey() const { return false; }
bool SDKManager::IsFailed() const { return true; }
bool SDKManager::IsRewardADReady() const { return false; }
bool SDKManager::IsRewardADShowing() const { return false; }
void SDKManager::SendEvent(const std::string&, std::map<std::string, std::string>) {}
