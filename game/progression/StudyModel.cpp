/*
 * Keeps the caller's info by pointer; it must outlive the model.
 */
#include "game/progression/StudyModel.h"

void StudyModel::Init(StudyInfo& saved) { info = &saved; }
void StudyModel::LaterInit() {}
