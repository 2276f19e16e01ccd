// Studies: one after the other, each takes its time and is then claimed. What was learned counts for good.
#pragma once

#include "game/core/EvtDispatcher.h"

#include <memory>
#include <vector>

class StudyItemModel;
struct StudyInfo;

class StudyModel : public Object {
public:
    using Items = std::vector<std::unique_ptr<StudyItemModel>>;

    StudyModel();
    ~StudyModel() override;
    void Init(StudyInfo& info);
    void LaterInit();

    const Items& ItemList() const { return items; }
    StudyItemModel& GetStudyItem(int id) const;          // raises MissingReference
    StudyItemModel* CurrentItem() const;                 // none once all are learned
    int CurrentID() const;                               // -1 then
    int GetLastUnlockID() const;                         // the first that isn't learned, else the last
    int GetLV(int id) const;                             // 1 = learned
    float GetAttributeValue(int type) const;             // of all that was learned

    // ---- the current one
    float StudyingTime() const;                          // seconds left; -1 = not started, 0 = waits to be claimed
    bool IsStudying() const { return StudyingTime() != -1; }
    void StartStudy(int selectID);                       // neither checks nor pays
    bool TryStartStudy();
    void AccelerateStudy(float seconds);
    void StudyFinish();                                  // claims it

    void RefreshRedPoint();

private:
    bool CanStartStudy() const;
    void OnTimeChange() { AccelerateStudy(1); }
    void OnOfflineBack(const EvtArgs& args) { AccelerateStudy(args.Get<float>(0)); }
    StudyInfo* info = nullptr;
    Items items;
};
