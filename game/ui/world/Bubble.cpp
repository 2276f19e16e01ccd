/*
 * Scales a sign up to show it and down to nothing to hide it.
 */
#include "game/ui/world/Bubble.h"

#include "engine/time/Tween.h"
#include "game/core/Const.h"

void Bubble::Open(Node& sign, Vec3 scale, Callback<> opened) {
    sign.SetActive(true);
    Tweens::StopAll(sign);
    Tweens::Scale(sign, scale, Const::UI_3DShowTime).OnComplete(std::move(opened));
}

void Bubble::Close(Node& sign, bool immediately) {
    // Ends a scaling still under way, in Open too, where an unfinished closing would switch the
    // sign off again.
    Tweens::StopAll(sign);
    if (immediately) {
        sign.SetLocalScale({});
        return sign.SetActive(false);
    }
    Tweens::Scale(sign, Vec3{}, Const::UI_3DShowTime).OnComplete({&sign, [&sign] { sign.SetActive(false); }});
}
