// The game's calendar: time played, days, and how long the player was away.
#pragma once

#include "engine/object/Ref.h"

#include <memory>

struct GameInfo;

class GameModel : public Object {
public:
    // Measures the time since the last run and begins a new day where there is one.
    explicit GameModel(std::shared_ptr<GameInfo> info);
    ~GameModel() override;

    GameInfo& Info() const { return *info; }
    bool IsNewDay() const { return isNewDay; }
    bool HasDayEnded() const;                            // while the game ran: what the new one brings comes with the next start
    int GameDay() const;
    int DayGameTime() const;
    int GameTime() const;

    // Seconds away. The time measured at the start is given out once; until then the stored active time stands still.
    bool TryConsumeInitialOfflineTime(float& seconds);
    bool TryCalculateOfflineTime(float& seconds);
    void RecordActiveTime();

    void OnTimeChange();                                 // a second was played
    void SetPlayerTime(int value);

    bool HasUnreadNotice() const;
    void AcknowledgeNotice();

    bool HasSign = false;                                // a day was counted for signing in, in this run

private:
    bool MeasureOfflineTime(float& seconds) const;
    std::shared_ptr<GameInfo> info;
    float initialOfflineTime = 0;
    bool hasInitialOfflineTime = false;
    bool isNewDay = false;
};
