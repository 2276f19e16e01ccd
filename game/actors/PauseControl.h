// Why the hero stands still. A source is set while anybody still claims it, so that each may let go without asking the others.
#pragma once

#include "engine/object/Ref.h"

#include <functional>
#include <vector>

enum class PlayerPauseSource : int { UI, Presentation, Tower };

class PauseControl {
public:
    explicit PauseControl(std::function<void(bool)> applyPauseState);

    void Initialize();                                                       // changes are told from here on
    // The same holder counts once. No holder is a holder too.
    void SetPaused(PlayerPauseSource source, bool paused, const Object* holder = nullptr);
    bool IsPausedBy(PlayerPauseSource source) const;
    void Refresh();

private:
    static size_t Index(PlayerPauseSource source);       // raises ArgumentOutOfRange
    std::function<void(bool)> applyPauseState;
    std::vector<uint64_t> holders[3];                    // ids; 0 for none
    bool isInitialized = false, isPaused = false;
};

// Holds the hero still for as long as it lives, however a routine ends.
class PauseHold : public Object {
public:
    explicit PauseHold(PlayerPauseSource source);
    ~PauseHold() override;

private:
    PlayerPauseSource source;
    Ref<class BasePlayer> player;
};
