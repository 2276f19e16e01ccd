/*
 * Answers questions about one study, partly from its table row and partly from StudyModel, which
 * knows the progress. Nothing is copied, so both must outlive the item, and a change in progress
 * shows at the next call.
 */
#include "game/growth/StudyItemModel.h"

#include "game/core/DataContral.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/StudyModel.h"

int StudyItemModel::ID() const { return data.ID; }
const std::vector<int>& StudyItemModel::Attributes() const { return data.Attribute; }
const std::vector<float>& StudyItemModel::Values() const { return data.AttributeValue; }
CurrencyType StudyItemModel::ConsumeType() const { return data.ConsumeType; }
int StudyItemModel::Consume() const { return data.Consume; }
float StudyItemModel::StudyingTime() const { return data.Time; }
bool StudyItemModel::IsUnlock() const { return model.GetLV(data.ID) > 0; }
bool StudyItemModel::IsCurrent() const { return data.ID == model.CurrentID(); }
bool StudyItemModel::IsFinish() const { return data.ID < model.CurrentID(); }

std::vector<const AttributeTypeData*> StudyItemModel::AttributeDatas() const {
    std::vector<const AttributeTypeData*> rows;
    // A missing row is kept as a null entry rather than skipped, so the positions still match
    // Attributes and Values; callers must check for it.
    for (const int id : data.Attribute) rows.push_back(FindRow(DataContral::ExcleData().m_AttributeTypeData, &AttributeTypeData::ID, id));
    return rows;
}

// The settings have one for a single gain and one for two.
std::string StudyItemModel::Icon() const {
    const auto& icons = DataContral::Config().StudyIcon;
    // Three or more attributes also take picture 2. If the settings lack the key, the result is an
    // empty string.
    const auto found = icons.find(data.Attribute.size() > 1 ? 2 : 1);
    return found == icons.end() ? std::string() : found->second;
}
