/*
 * Works through a chain of studies, one at a time, on top of the saved StudyInfo. Init binds that
 * record and builds an item for each table row, time events drain StudyTime, and StudyFinish marks
 * the current study learned and moves CurrentID on. The other methods read info without a check,
 * so Init has to come first, and LaterInit follows once the world's currency can be read.
 */
#include "game/growth/StudyModel.h"

#include "game/core/DataContral.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/PASystem.h"
#include "game/growth/StudyInfo.h"
#include "game/growth/StudyItemModel.h"

StudyModel::StudyModel() = default;
StudyModel::~StudyModel() = default;

void StudyModel::Init(StudyInfo& saved) {
    info = &saved;
    items.clear();
    for (const StudyItemData& row : DataContral::ExcleData().m_StudyItemData) items.push_back(std::make_unique<StudyItemModel>(*this, row));
    // All was learned before studies were added, or the current one is no more.
    if (!CurrentItem()) {
        // The first unlearned row in table order takes over: with rows 1 and 2 learned it is 3.
        // CurrentID becomes -1 when nothing is left, and StudyTime goes back to -1 so that no old
        // countdown runs on for the new study.
        const auto next = std::ranges::find_if(items, [](const auto& item) { return !item->IsUnlock(); });
        info->CurrentID = next == items.end() ? -1 : (*next)->ID();
        info->StudyTime = -1;
    }
    EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&StudyModel::OnTimeChange>(this));
    EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&StudyModel::OnOfflineBack>(this));
}

void StudyModel::LaterInit() {
    RefreshRedPoint();
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&StudyModel::RefreshRedPoint>(this));
}

int StudyModel::CurrentID() const { return info->CurrentID; }

StudyItemModel* StudyModel::CurrentItem() const {
    for (const auto& item : items) if (item->IsCurrent()) return item.get();
    return nullptr;
}

StudyItemModel& StudyModel::GetStudyItem(int id) const {
    for (const auto& item : items) if (item->ID() == id) return *item;
    throw MissingReference(fmt::format("没有此研究，ID:{0}", id));
}

int StudyModel::GetLV(int id) const {
    const auto found = info->ItemLevels.find(id);
    return found == info->ItemLevels.end() ? 0 : found->second;
}

int StudyModel::GetLastUnlockID() const {
    for (const auto& item : items) if (!item->IsUnlock()) return item->ID();
    return items.empty() ? -1 : items.back()->ID();
}

float StudyModel::GetAttributeValue(int type) const {
    float sum = 0;
    for (const auto& item : items) {
        if (!item->IsUnlock()) continue;
        // Attributes and values pair up by index, so a row with uneven lists counts only as far as
        // both reach.
        const size_t count = std::min(item->Attributes().size(), item->Values().size());
        for (size_t i = 0; i < count; i++) if (item->Attributes()[i] == type) sum += item->Values()[i];
    }
    return sum;
}

bool StudyModel::CanStartStudy() const {
    // IsStudying also holds at 0, so a finished study that waits to be claimed blocks the next
    // start.
    const StudyItemModel* next = IsStudying() ? nullptr : CurrentItem();
    return next && DataContral::CurrentWorld().IsCurrencyEnough(next->ConsumeType(), float(next->Consume()));
}

void StudyModel::RefreshRedPoint() { RedPointTree::Inst().SetRedPointCnt(RedPointNames::Study, CanStartStudy()); }

// ---- the current one

float StudyModel::StudyingTime() const { return info->StudyTime; }

// selectID only goes out with the events; what starts is whatever CurrentItem returns.
void StudyModel::StartStudy(int selectID) {
    const StudyItemModel* current = CurrentItem();
    if (!current) return;
    info->StudyTime = current->StudyingTime();
    EvtDispatcher::Trigger(Events::OnStudyItemRefresh, selectID);
    EvtDispatcher::Trigger(Events::OnStudyStart, selectID);
    RefreshRedPoint();
}

bool StudyModel::TryStartStudy() {
    // StartStudy neither checks nor pays, so the check comes first and payment and start share one
    // save batch.
    return CanStartStudy() && DataContral::CommitSaveBatch([this] {
        const StudyItemModel& next = *CurrentItem();
        DataContral::CurrentWorld().SetCurrency(next.ConsumeType(), -float(next.Consume()));
        StartStudy(next.ID());
        return true;
    });
}

void StudyModel::AccelerateStudy(float seconds) {
    // Stopping at 0 keeps -1 free for "not started": 1 second left minus 2 would otherwise give
    // just that. Studies at 0 or -1 aren't touched.
    if (info->StudyTime > 0) info->StudyTime = std::max(info->StudyTime - seconds, 0.f);
}

// Doesn't look at StudyTime, so the caller has to make sure that it has run down to 0.
void StudyModel::StudyFinish() {
    const StudyItemModel* learned = CurrentItem();
    if (!learned) return;
    // The successor is found by ID + 1, not by its place in the table, so the IDs have to run
    // without gaps.
    const auto next = std::ranges::find_if(items, [&](const auto& item) { return item->ID() == learned->ID() + 1; });
    info->SetLV(learned->ID(), 1);
    info->CurrentID = next == items.end() ? -1 : (*next)->ID();
    info->StudyTime = -1;
    PASystem::Inst().RefreshStudyModifiers();
    EvtDispatcher::Trigger(Events::OnStudyItemRefresh, learned->ID());
    if (next != items.end()) EvtDispatcher::Trigger(Events::OnStudyItemRefresh, (*next)->ID());
    EvtDispatcher::Trigger(Events::OnStudyItemRefresh);
    EvtDispatcher::Trigger(Events::OnStudyFinish);
    RefreshRedPoint();
}
