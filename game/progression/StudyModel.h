// Studies: one after the other, each takes its time.
#pragma once

#include "engine/object/Ref.h"

struct StudyInfo;

class StudyModel : public Object {
public:
    void Init(StudyInfo& info);
    void LaterInit();

private:
    StudyInfo* info = nullptr;
};
