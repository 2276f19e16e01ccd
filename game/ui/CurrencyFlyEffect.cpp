/*
 * Play and PlayOne make one Burst per call, which its icons in flight share through shared
 * pointers. An icon goes from CreateCurrencyIcon, with or without a scatter, to Fly and then to
 * Land, which gives it back to the pool. The burst counts its icons in pending; its callback runs
 * once spawning is over and that count is back at 0. When nothing can start, the callback runs
 * before the call returns.
 */
#include "game/ui/CurrencyFlyEffect.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/time/Tween.h"
#include "engine/ui/Graphics.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/models/WorldModel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(CurrencyFlyEffect)

namespace {
constexpr float SpawnInterval = 0.02f, ScatterDuration = 0.5f, FlyDuration = 0.5f;           // seconds
constexpr float ScatterRadius = 150, EndScale = 0.4f;
constexpr Vec3 Away{0, 3000, 0};                         // where an icon waits in its pool
}

struct CurrencyFlyEffect::Burst {
    Burst(const Node& layer, SpriteRef icon, Vec3 from, Node& to, Callback<> finished)
        : icon(std::move(icon)), start(layer.ToLocal(from)), end(layer.ToLocal(to.Position())), target(to), finished(std::move(finished)) {}

    SpriteRef icon;
    // The end is where the target stood when the burst was made. Fly falls back on it if the
    // target is gone by then.
    Vec3 start, end;                                     // as local positions of the effect layer
    Ref<Node> target;
    Callback<> finished;
    int pending = 0;
    bool isSpawning = true;

    // The spawning flag holds the callback back while more icons are to come, even if those so far
    // have landed. The callback is taken out of the burst before it runs.
    void TryFinish() { if (!isSpawning && pending == 0) std::exchange(finished, {})(); }
};

struct CurrencyFlyEffect::Flight {
    std::shared_ptr<Burst> burst;
    Ref<Node> icon;
    // The first makes the target spring when the icon lands. The second is set for one icon of a
    // burst, so that the pickup sound isn't repeated with each landing.
    bool wasScattered, hasSound;
};

CurrencyFlyEffect* CurrencyFlyEffect::GetEffect() {
    Node* const layer = UIRoot::Inst() ? UIRoot::Inst()->Effect() : nullptr;
    if (!layer) {
        Log::Error("货币飞入初始化失败：UIRoot 或 Effect 层不存在。");
        return nullptr;
    }
    return &layer->GetOrAdd<CurrencyFlyEffect>();
}

bool CurrencyFlyEffect::Play(CurrencyType type, Vec3 start, Node* target, Callback<> finishCB, int objNum) {
    return Play(Sprite::Find(DataContral::Config().GetCurrencyFlyIcon(type)), start, target, std::move(finishCB), objNum);
}

bool CurrencyFlyEffect::Play(SpriteRef icon, Vec3 start, Node* target, Callback<> finishCB, int objNum) {
    // An objNum of 0 or less counts like a missing target: no burst is made.
    CurrencyFlyEffect* const effect = target && objNum > 0 ? GetEffect() : nullptr;
    if (!effect) {
        finishCB();
        return false;
    }
    const auto burst = std::make_shared<Burst>(effect->GetNode(), std::move(icon), start, *target, std::move(finishCB));
    effect->StartRoutine(effect->Spawn(burst, objNum));
    return true;
}

bool CurrencyFlyEffect::PlayOne(CurrencyType type, Vec3 start, Node* target, Callback<> finishCB) {
    CurrencyFlyEffect* const effect = target ? GetEffect() : nullptr;
    if (!effect) {
        finishCB();
        return false;
    }
    const SpriteRef icon = Sprite::Find(DataContral::Config().GetCurrencyFlyIcon(type));
    const auto burst = std::make_shared<Burst>(effect->GetNode(), icon, start, *target, std::move(finishCB));
    // No Spawn routine runs for a single icon, so the flag is cleared here. Left set, it would
    // keep the landing from ever running the callback.
    burst->isSpawning = false;
    const bool flies = effect->CreateCurrencyIcon(burst, false, true);
    // Without an icon there is no landing to come, so the burst is finished here.
    if (!flies) burst->TryFinish();
    return flies;
}

bool CurrencyFlyEffect::AddCurrencyAndPlay(CurrencyType type, Vec3 start, double num, Node* target, Callback<> finishCB, int objNum) {
    if (!DataContral::HasWorld()) {
        Log::Error(fmt::format("货币飞入失败：当前世界数据不存在，无法增加 {0}。", EnumName(type)));
        finishCB();
        return false;
    }
    DataContral::CurrentWorld().Earn({{type, float(num)}});
    return Play(type, start, target, std::move(finishCB), objNum);
}

Routine CurrencyFlyEffect::Spawn(std::shared_ptr<Burst> burst, int count) {
    for (int i = 0; i < count; i++) {
        // The wait comes before the first icon too. With 10 icons the last one appears after about
        // 10 * 0.02 = 0.2 s, scatters for 0.5 s, flies for 0.5 s and lands at about 1.2 s.
        co_await RealSeconds(SpawnInterval);
        CreateCurrencyIcon(burst, true, i == 0);
    }
    burst->isSpawning = false;
    // Needed when no icon could be made or all have landed already: then no landing is left to
    // finish the burst.
    burst->TryFinish();
}

bool CurrencyFlyEffect::CreateCurrencyIcon(const std::shared_ptr<Burst>& burst, bool scatterFirst, bool showSFX) {
    Node* const icon = Pool_OBJ::GetResources("CurrencyIcon", &GetNode());
    if (!icon) return false;
    // A pooled icon may come from an earlier flight, which leaves it shrunk to 0.4 and far away.
    // So its tweens, picture, size, turn and place are all set anew.
    Tweens::StopAll(*icon);
    icon->Need<Image>().SetPicture(burst->icon);
    icon->SetLocalScale({1, 1, 1});
    icon->SetLocalDegrees({0, 0, Random().Float(-90, 90)});
    icon->SetLocalPosition(burst->start);
    // Counted only once there is an icon, and taken off again in Land. A counted icon that never
    // lands would hold back the callback for good.
    burst->pending++;
    const auto flight = std::make_shared<Flight>(Flight{burst, icon, scatterFirst, showSFX});
    if (!scatterFirst) {
        Fly(flight);
        return true;
    }
    const Vec2 aside = Random().InDisc() * ScatterRadius;
    const Vec3 place = burst->start + Vec3{aside.x, aside.y, 0};
    Tweens::LocalMove(*icon, place, ScatterDuration).SetRealTime().OnComplete({this, [this, flight] { Fly(flight); }});
    return true;
}

void CurrencyFlyEffect::Fly(const std::shared_ptr<Flight>& flight) {
    const Ref<Node>& target = flight->burst->target;     // it may have moved meanwhile
    const Vec3 end = target ? GetNode().ToLocal(target->Position()) : flight->burst->end;
    Node& icon = *flight->icon;
    Tweens::Rotate(icon, {}, FlyDuration).SetRealTime();
    // The ease keeps the icon large for most of the way: at half time it has done 0.5^4 = 0.0625
    // of the shrinking, so its scale is still about 0.96.
    Tweens::Scale(icon, EndScale, FlyDuration).SetEase(Ease::InQuart).SetRealTime();
    Tweens::LocalMove(icon, end, FlyDuration).SetRealTime().OnComplete({this, [this, flight] { Land(flight); }});
}

void CurrencyFlyEffect::Land(const std::shared_ptr<Flight>& flight) {
    if (flight->hasSound) AudioControl::ShowSFX("PickupCurrency");
    Tweens::StopAll(*flight->icon);
    flight->icon->SetLocalPosition(Away);
    Pool_OBJ::RemoveResources(flight->icon.Get());
    Burst& burst = *flight->burst;
    if (burst.target) PunchTarget(*burst.target, flight->wasScattered ? 1 : 0);
    // Lowered before TryFinish looks at it, so that the last landing finds 0.
    burst.pending--;
    burst.TryFinish();
}

// Landing after landing: each ends the punch before it, so that the size never drifts away.
void CurrencyFlyEffect::PunchTarget(Node& target, float elasticity) {
    Tweens::FinishAll(target);
    Tweens::PunchScale(target, target.LocalScale() * 0.2f, 0.3f, 1, elasticity).SetRealTime();
}
