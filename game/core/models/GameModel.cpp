/*
 * Keeps the calendar on top of the saved GameInfo. The constructor measures the time away, then
 * begins a new day if there is one and stamps the start; from then on OnTimeChange counts the
 * seconds played. Counters change in memory, and only AcknowledgeNotice asks for a save.
 */
#include "game/core/models/GameModel.h"

#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/save/DateStamp.h"
#include "game/core/save/GameInfo.h"
#include "game/online/SDKManager.h"

static int64_t Now() { return DateStamp::FromUtc(Time::UtcSeconds()); }

// Shifts UTC by the present local offset before dividing into days: at UTC+8, 16:30 UTC is already
// 00:30 of the next day.
static int64_t LocalDay(int64_t utcSeconds) {
    const int64_t offset = Time::SecondsOf(Time::Local()) - Time::UtcSeconds();
    return (utcSeconds + offset) / 86400;
}

GameModel::GameModel(std::shared_ptr<GameInfo> saved) : info(std::move(saved)) {
    // Must precede RecordActiveTime below, which may overwrite the stamp this is measured from.
    hasInitialOfflineTime = MeasureOfflineTime(initialOfflineTime);
    const int64_t before = info->LastColdStartTime;
    isNewDay = before == 0 || LocalDay(DateStamp::ToUtc(before)) < LocalDay(Time::UtcSeconds());
    // Counts days on which the game was started, not calendar days: after a week away, day 5
    // becomes 6.
    if (isNewDay) info->GameDays = before == 0 ? 1 : info->GameDays + 1;
    if (isNewDay) info->DayGameTime = 0;
    info->LastColdStartTime = Now();
    RecordActiveTime();
}

GameModel::~GameModel() = default;

bool GameModel::HasDayEnded() const { return LocalDay(DateStamp::ToUtc(info->LastColdStartTime)) < LocalDay(Time::UtcSeconds()); }
int GameModel::GameDay() const { return info->GameDays; }
int GameModel::DayGameTime() const { return info->DayGameTime; }
int GameModel::GameTime() const { return info->GameTime; }

bool GameModel::MeasureOfflineTime(float& seconds) const {
    if (info->LastActiveTime == 0) return false;
    const int64_t away = Time::UtcSeconds() - DateStamp::ToUtc(info->LastActiveTime);
    // A clock that was set back gives no time away, and `seconds` keeps its old value.
    if (away <= 0) return false;
    seconds = float(away);
    return true;
}

bool GameModel::TryConsumeInitialOfflineTime(float& seconds) {
    if (!hasInitialOfflineTime) return false;
    seconds = initialOfflineTime;
    // Cleared first, because RecordActiveTime does nothing while it is set.
    hasInitialOfflineTime = false;
    RecordActiveTime();
    return true;
}

bool GameModel::TryCalculateOfflineTime(float& seconds) {
    const bool wasAway = MeasureOfflineTime(seconds);
    RecordActiveTime();
    return wasAway;
}

// Closed before the time away was paid, the game measures it again at the next start.
void GameModel::RecordActiveTime() {
    if (!hasInitialOfflineTime) info->LastActiveTime = Now();
}

void GameModel::OnTimeChange() {
    SetPlayerTime(1);
    RecordActiveTime();
}

void GameModel::SetPlayerTime(int value) {
    info->GameTime += value;
    info->DayGameTime++;
    // One event for each full minute of the day's play: at 120 seconds it reports 2.
    if (info->DayGameTime % 60 != 0) return;
    SDKManager::SendEvent("DayGameTime", {
        {"Day", std::to_string(info->GameDays)},
        {"DayGameTime", std::to_string(info->DayGameTime / 60)},
        {"GameTime", std::to_string(info->GameTime / 60)},
    });
}

bool GameModel::HasUnreadNotice() const {
    const ResourcesConfig& config = DataContral::Config();
    if (!config.HasNotice()) return false;
    return info->LastReadNoticeVersion.empty() ||
        ResourcesConfig::ParseNoticeVersion(config.NoticeVersion) > ResourcesConfig::ParseNoticeVersion(info->LastReadNoticeVersion);
}

void GameModel::AcknowledgeNotice() {
    if (!HasUnreadNotice()) return;
    info->LastReadNoticeVersion = DataContral::Config().NoticeVersion;
    DataContral::SaveGameInfo();
}
