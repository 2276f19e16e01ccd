// The characters: cards, stars and levels, and the one that is worn.
#pragma once

#include "engine/object/Ref.h"

#include <map>

struct SkinInfo;

class SkinModel : public Object {
public:
    static constexpr int DefaultSkinID = 1001;

    explicit SkinModel(SkinInfo& info);

    bool CanAddCards(int skinID, int count) const;
    bool TryAddCards(const std::map<int, int>& cards);                       // all or none

private:
    SkinInfo& info;
};
