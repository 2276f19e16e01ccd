// What passes between the hero and the ground he stands on: coins leave his wallet one after the other and fly to a building's
// ground, pieces of jade leave their pile and fly to him.
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/models/WorldModel.h"
#include "game/world/pickups/BaseArea.h"
#include "game/world/village/Unlock.h"

void MainPlayer::TriggerEnter(Click& area) {
    TriggerExit();
    if (area.m_CollisionType == CollisionType::Unlock) exchange = StartRoutine(ReleaseResources(area.GetNode().Get<Unlock>()));
    if (area.m_CollisionType == CollisionType::MeatArea) exchange = StartRoutine(TakePieces(area.GetNode().Get<BaseArea>()));
}

void MainPlayer::TriggerExit() { exchange.Stop(); }

Routine MainPlayer::ReleaseResources(Ref<Unlock> pad) {
    constexpr double SecondsPerCoin = 0.01;
    co_await Seconds(1);
    const auto price = [&] {
        return int(std::min(float(pad->RemainingNum()), std::floor(DataContral::CurrentWorld().GetCurrency(CurrencyType::Gold))));
    };
    const int total = pad ? price() : 0;
    if (total <= 0) co_return;
    const int coins = std::min(total, total < 100 ? 50 : total <= 500 ? 100 : 150);
    const double began = Time::Now();
    for (int sent = 0;; co_await NextFrame()) {
        const int due = int((Time::Now() - began) / SecondsPerCoin) + 1;
        for (; sent < due; sent++) {
            if (!pad || price() <= 0) co_return;         // paid, or the gold was spent elsewhere
            SendCoin(*pad, std::min(total / coins + (sent < total % coins ? 1 : 0), price()));
        }
    }
}

// The pad books what the wallet really lost at once, so that any save is right while the coin still flies.
void MainPlayer::SendCoin(Unlock& pad, int amount) {
    WorldModel& world = DataContral::CurrentWorld();
    const float before = world.GetCurrency(CurrencyType::Gold);
    const float smallest = before - std::nextafter(before, 0.f);             // a rich man's wallet doesn't notice less
    world.SetCurrency(CurrencyType::Gold, -std::max(float(amount), smallest));
    const int lost = std::min(int(before - world.GetCurrency(CurrencyType::Gold)), pad.RemainingNum());
    if (lost <= 0) return;
    pad.Reserve(lost);

    Node* const coin = Pool_OBJ::GetResources("FlyMeat", 1.f);
    if (!coin) return pad.SetValue(lost);
    const Vec3 from = CenterPos(), to = pad.GetNode().Position();
    coin->SetPosition(from);
    const auto arrive = [&pad, coin = Ref(coin), lost] {
        if (coin) Pool_OBJ::RemoveResources(coin.Get());
        pad.SetValue(lost);
    };
    Tweens::Path(*coin, {Lerp(from, to, 0.3f) + Vec3{0, 2, 0}, to}, 0.3f).SetEase(Ease::Linear).OnComplete({&pad, arrive});
}

Routine MainPlayer::TakePieces(Ref<BaseArea> pile) {
    for (co_await Seconds(0.1); pile; co_await NextFrame()) while (pile && pile->Remove()) co_await Seconds(0.05);
}
