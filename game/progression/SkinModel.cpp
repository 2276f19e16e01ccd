/*
 * Holds the skin info by reference, so it must outlive the model.
 */
#include "game/progression/SkinModel.h"

#include "game/progression/SkinInfo.h"

SkinModel::SkinModel(SkinInfo& info) : info(info) {}
bool SkinModel::CanAddCards(int, int) const { return false; }
bool SkinModel::TryAddCards(const std::map<int, int>&) { return false; }
