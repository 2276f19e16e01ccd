/*
 * Runs the timed attribute bonuses. Each BuffItemModel joins a table row with its saved entry and
 * works on that entry in place, while BuffModel passes time to them and keeps the modifiers in
 * PASystem in step. The constructor checks the table and binds the entries, LaterInit sets the
 * modifiers and starts listening for time, and from then on Activate adds time and the two events
 * take it away.
 */
#include "game/goals/BuffModel.h"

#include "engine/base/Errors.h"
#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/BuffInfo.h"
#include "game/growth/PASystem.h"

#include <set>

// ---- one blessing

int BuffItemModel::Level() const { return std::clamp(info.Level, 0, Data.MaxLV - 1); }
int BuffItemModel::LevelProgress() const { return std::max(0, info.LevelProgress); }
// The saved level counts from 0: with MaxLV 5 it stops at 4, shown as 5.
bool BuffItemModel::IsMax() const { return DisplayLevel() >= Data.MaxLV; }
float BuffItemModel::Progress() const { return IsMax() ? 1 : std::min(1.f, float(LevelProgress()) / float(Data.OneLevelNum)); }
float BuffItemModel::Value() const { return Data.BaseValue + Data.UpValue * float(Level()); }
float BuffItemModel::RemainingTime() const { return std::max(0.f, info.RemainingTime); }
void BuffItemModel::LessTime(float seconds) { info.RemainingTime = std::max(0.f, RemainingTime() - std::max(0.f, seconds)); }

void BuffItemModel::AddActivation() {
    // Time adds up: 100 seconds left and a Duration of 600 give 700.
    info.RemainingTime = RemainingTime() + Data.Duration;
    // At the top level a use only buys time.
    if (IsMax()) return;
    info.LevelProgress = LevelProgress() + 1;
    if (info.LevelProgress < Data.OneLevelNum) return;
    // With OneLevelNum 3, the third use brings progress to 3, which becomes 0 and one level more.
    info.LevelProgress -= Data.OneLevelNum;
    info.Level = Level() + 1;
}

// ---- all of them

BuffModel::BuffModel(BuffInfo& info) {
    const auto& rows = DataContral::ExcleData().m_BuffData;
    if (rows.size() != 3) throw InvalidOperation(fmt::format("Buff 初始化失败：BuffData 必须恰好配置 3 项，当前为 {0} 项。", rows.size()));
    // Must come before the loop: each model keeps a reference into Items, which a later resize
    // could break.
    info.Items.resize(rows.size());
    std::set<int> ids;
    for (size_t i = 0; i < rows.size(); i++) {
        const BuffData& row = rows[i];
        if (!ids.insert(row.ID).second) throw InvalidOperation(fmt::format("Buff 初始化失败：BuffData 存在重复 ID {0}。", row.ID));
        if (row.ID <= 0 || row.AttributeID <= 0 || row.MaxLV <= 0 || row.Duration <= 0 || row.OneLevelNum <= 0)
            throw InvalidOperation(fmt::format("Buff 初始化失败：BuffData 第 {0} 项存在无效的 ID、属性、等级、时长或升级次数配置。", i));
        items.emplace_back(row, info.Items[i]);
    }
}

void BuffModel::LaterInit() {
    for (const BuffItemModel& item : items) RefreshModifier(item);
    EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&BuffModel::OnTimeChange>(this));
    EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&BuffModel::OnOfflineBack>(this));
}

void BuffModel::Activate(int index) {
    if (index < 0 || size_t(index) >= items.size()) throw ArgumentOutOfRange("index");
    items[size_t(index)].AddActivation();
    RefreshModifier(items[size_t(index)]);
    DataContral::SaveData();
}

void BuffModel::OnOfflineBack(const EvtArgs& args) { PassTime(args.Get<float>(0)); }

void BuffModel::PassTime(float seconds) {
    bool hasEnded = false;
    for (BuffItemModel& item : items) {
        if (!item.IsActive()) continue;
        item.LessTime(seconds);
        // Still running: the value depends on the level alone, so the modifier stays as it is.
        if (item.IsActive()) continue;
        RefreshModifier(item);
        hasEnded = true;
    }
    if (hasEnded) DataContral::SaveData();
}

void BuffModel::RefreshModifier(const BuffItemModel& item) {
    // Setting and removing must use the same key; the constructor has made sure that IDs differ.
    const std::string key = fmt::format("Buff_{0}", item.Data.ID);
    if (item.IsActive()) PASystem::Inst().RefreshModifier(item.Data.AttributeID, item.Value(), ModifierSource::Temporary, key);
    else PASystem::Inst().RemoveModifier(key, item.Data.AttributeID);
}
