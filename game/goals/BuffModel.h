// The three blessings: an attribute is higher for a while after an advert, and each grows with use.
#pragma once

#include "game/core/EvtDispatcher.h"

#include <vector>

struct BuffData;
struct BuffInfo;
struct BuffItemInfo;

// One blessing.
class BuffItemModel {
public:
    BuffItemModel(const BuffData& data, BuffItemInfo& info) : Data(data), info(info) {}
    const BuffData& Data;

    int Level() const;                                   // from 0; shown from 1
    int DisplayLevel() const { return Level() + 1; }
    int LevelProgress() const;                           // uses towards the next level
    bool IsMax() const;
    float Progress() const;
    float Value() const;
    float RemainingTime() const;
    bool IsActive() const { return RemainingTime() > 0; }

    void AddActivation();
    void LessTime(float seconds);

private:
    BuffItemInfo& info;
};

class BuffModel : public Object {
public:
    explicit BuffModel(BuffInfo& info);                  // raises InvalidOperation when the table is broken
    void LaterInit();

    const std::vector<BuffItemModel>& Items() const { return items; }
    void Activate(int index);                            // after an advert. Saves.

private:
    void OnTimeChange() { PassTime(1); }
    void OnOfflineBack(const EvtArgs& args);
    void PassTime(float seconds);
    static void RefreshModifier(const BuffItemModel& item);

    std::vector<BuffItemModel> items;
};
