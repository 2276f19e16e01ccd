/*
 * Scales a sign up from its present size or down to nothing, and switches its node off once it has
 * shrunk.
 */
#include "game/world/village/Bubble.h"

#include "engine/time/Tween.h"

void Bubble::Open(Node& sign, Vec3 scale, Callback<> opened, float seconds) {
    sign.SetActive(true);
    // Otherwise a closing still under way would work against the opening.
    Tweens::StopAll(sign);
    Tweens::Scale(sign, scale, seconds).OnComplete(std::move(opened));
}

void Bubble::Close(Node& sign, bool immediately, float seconds) {
    Tweens::StopAll(sign);
    if (immediately) {
        sign.SetLocalScale({});
        return sign.SetActive(false);
    }
    Tweens::Scale(sign, Vec3{}, seconds).OnComplete({&sign, [&sign] { sign.SetActive(false); }});
}
