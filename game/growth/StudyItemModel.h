// One study: what it takes and what it gives.
#pragma once

#include "engine/object/Ref.h"
#include "game/core/GameTypes.h"

#include <string>
#include <vector>

class StudyModel;
struct AttributeTypeData;
struct StudyItemData;

class StudyItemModel : public Object {
public:
    StudyItemModel(const StudyModel& model, const StudyItemData& data) : model(model), data(data) {}

    int ID() const;
    const StudyItemData& Data() const { return data; }
    const std::vector<int>& Attributes() const;
    const std::vector<float>& Values() const;            // one for each attribute
    std::vector<const AttributeTypeData*> AttributeDatas() const;            // none for an attribute without a row
    CurrencyType ConsumeType() const;
    int Consume() const;
    float StudyingTime() const;                          // seconds it takes
    std::string Icon() const;                            // a picture
    bool IsUnlock() const;                               // learned
    bool IsCurrent() const;
    bool IsFinish() const;

private:
    const StudyModel& model;
    const StudyItemData& data;
};
