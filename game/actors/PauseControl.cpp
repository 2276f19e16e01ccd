/*
 * Gathers pause claims as lists of holder ids, one list per source, and tells only the change
 * between nobody claiming and somebody claiming. SetPaused edits a list, then Refresh compares all
 * lists with the state last told. Claims made before Initialize are kept, and Initialize tells
 * them.
 */
#include "game/actors/PauseControl.h"

#include "game/actors/BasePlayer.h"

#include <algorithm>

PauseControl::PauseControl(std::function<void(bool)> applyPauseState) : applyPauseState(std::move(applyPauseState)) {
    if (!this->applyPauseState) throw ArgumentMissing("applyPauseState");
}

size_t PauseControl::Index(PlayerPauseSource source) {
    if (int(source) < 0 || int(source) > 2) throw ArgumentOutOfRange("source", "未知的玩家暂停来源。");
    return size_t(source);
}

void PauseControl::Initialize() {
    isInitialized = true;
    isPaused = false;
    Refresh();
}

void PauseControl::SetPaused(PlayerPauseSource source, bool paused, const Object* holder) {
    std::vector<uint64_t>& list = holders[Index(source)];
    const uint64_t id = holder ? holder->Id() : 0;
    const auto found = std::find(list.begin(), list.end(), id);
    if (paused && found == list.end()) list.push_back(id);
    if (!paused && found != list.end()) list.erase(found);
    Refresh();
}

bool PauseControl::IsPausedBy(PlayerPauseSource source) const { return !holders[Index(source)].empty(); }

void PauseControl::Refresh() {
    if (!isInitialized) return;
    const bool now = std::any_of(std::begin(holders), std::end(holders), [](const auto& list) { return !list.empty(); });
    if (now == isPaused) return;
    // Stored before the call, so that a callback which changes a claim compares with the new
    // state.
    isPaused = now;
    applyPauseState(now);
}

PauseHold::PauseHold(PlayerPauseSource source) : source(source), player(BasePlayer::Inst()) {
    if (player) player->SetPauseSource(source, true, this);
}

PauseHold::~PauseHold() {
    // The same holder as in the constructor, so other claims stay.
    if (player) player->SetPauseSource(source, false, this);
}
