// Where and how the player was before a visit elsewhere. Kept for this run only.
#pragma once

#include <vector>

enum class PlayerPosType : int { InitPos, BossPos, BankPos };

struct SaveInfo {
    PlayerPosType PlayerPos = PlayerPosType::InitPos;
    float HP = 0;
    std::vector<int> TempResources;
    int ExtraMeat = 0;

    void SetInfo(PlayerPosType playerPos, float hp, std::vector<int> tempResources, int extraMeat) {
        *this = {playerPos, hp, std::move(tempResources), extraMeat};
    }
    void Reset() { *this = {}; }
};
