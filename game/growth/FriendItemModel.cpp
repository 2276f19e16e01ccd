/*
 * Joins one follower's table rows with its saved record to give its level, blow, price and
 * attributes. AddLV adds one experience without raising the level; TryAdvance buys the next level
 * within a save batch, while Advanced just raises it. Both changes go straight into the saved
 * record and are followed by a fresh red point and then the events.
 */
#include "game/growth/FriendItemModel.h"

#include "engine/object/Template.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/BaseItemInfo.h"

FriendItemModel::FriendItemModel(int index, const FriendItemData& data, BaseItemInfo& info)
    : data(data), info(info), redPoint(EngineExtension::NewNodeName(RedPointNames::Friend, index)) {
    const GameConfigurations& tables = DataContral::ExcleData();
    int sum = 0;
    // EXP of 10 and 20 gives totals of 10 and 30.
    for (const int exp : data.EXP) thresholds.push_back(sum += exp);
    for (const FriendEffectData& row : tables.m_FriendEffectData) if (row.FriendID == data.ID) effects.push_back(&row);
    // Rows are taken in table order and later indexed by level, so a follower's rows must stand in
    // the order of its levels.
    for (const FriendValueData& row : tables.m_FriendValueData) {
        if (row.FriendID != data.ID) continue;
        values.push_back(row.AttackValue);
        consumes.push_back(row.Consume);
    }
    // From here on, a rank below thresholds.size() is also a valid index into values and consumes,
    // which the getters rely on unchecked.
    if (thresholds.empty() || values.size() < thresholds.size())
        throw InvalidOperation(fmt::format("FriendValueData 的行数少于等级数，随从ID:{0}", data.ID));
    info.Rank = std::clamp(info.Rank, 0, int(thresholds.size()) - 1);
}

int FriendItemModel::ID() const { return data.ID; }
const std::string& FriendItemModel::Name() const { return data.Name; }
const std::string& FriendItemModel::ModelName() const { return data.Image; }
TemplateRef FriendItemModel::ModelTra() const {
    constexpr const char* looks = "{0} | ModelRenderer model={0} | AnimationPlayer clips={0} playOnStart=Idle";
    return Template::Parse(fmt::format(looks, ModelName()), ModelName());
}
FrientGradeType FriendItemModel::GradeType() const { return FrientGradeType(data.Rank); }
int FriendItemModel::LV() const { return info.Lv; }
int FriendItemModel::Rank() const { return info.Rank; }

float FriendItemModel::GetAttributeValue(int attribute) const {
    float sum = 0;
    for (const FriendEffectData* effect : effects) {
        // TargetLV counts from 1 and Rank from 0: an effect with TargetLV 3 starts at Rank 2. A
        // follower without experience gives nothing.
        if (LV() == 0 || effect->TargetLV > Rank() + 1) continue;
        const size_t count = std::min(effect->AttributeList.size(), effect->ValueList.size());
        for (size_t i = 0; i < count; i++) if (effect->AttributeList[i] == attribute) sum += effect->ValueList[i];
    }
    return sum;
}

void FriendItemModel::AddLV() {
    info.Lv++;
    RefreshRedPointState();
    EvtDispatcher::Trigger(Events::OnFriendValueChange, ID());
}

void FriendItemModel::Advanced() {
    info.Rank++;
    RefreshRedPointState();
    EvtDispatcher::Trigger(Events::OnFrientLevelUP, ID());
    EvtDispatcher::Trigger(Events::OnFriendValueChange, ID());
}

bool FriendItemModel::CanPayAdvance() const {
    return LV() > 0 && CanAdvanced() && DataContral::CurrentWorld().IsCurrencyEnough(CurrencyType::Gold, Consume());
}

bool FriendItemModel::TryAdvance() {
    return CanPayAdvance() && DataContral::CommitSaveBatch([this] {
        // Consume() depends on the rank, so the payment comes before Advanced(), after which it
        // would give the next level's price.
        DataContral::CurrentWorld().SetCurrency(CurrencyType::Gold, -Consume());
        Advanced();
        return true;
    });
}

void FriendItemModel::RefreshRedPointState() const { RedPointTree::Inst().SetRedPointCnt(redPoint, CanPayAdvance()); }
