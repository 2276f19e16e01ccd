// How he finds his way, hunts, and fights kings.
#include "engine/object/Scene.h"
#include "engine/render/Renderer.h"
#include "game/combat/skills/RangeWarning.h"
#include "game/core/models/GameModel.h"
#include "game/enemies/AI.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/growth/CombatPowerCalculator.h"
#include "game/growth/PASystem.h"
#include "game/world/pickups/CurrencyObj.h"
#include "tools/playtest/LongPlayView.h"

namespace {
constexpr double Reaction = 0.3;                         // seconds until he moves
// In seconds: he looks for boxes every 10 minutes, and after 7 minutes away from home a bag that
// is only a fifth full is worth carrying back.
constexpr double BoxEvery = 600, LongestTrip = 420;
constexpr float Full = 0.9f;                             // of the bag: then he goes home
}

// Strength multiplies damage and life, so it grows by 15 % through 15 % more damage alone, or
// through about 7 % more of both. Lost fights and lost lands are remembered in this measure.
float LongPlay::Dps() const { return CombatPowerCalculator::GetDps(PASystem::Inst()); }
float LongPlay::Strength() const { return Dps() * Me().FullHP(); }

// Whoever was driven out before he had won anything comes back stronger.
bool LongPlay::IsTooHard(int area) const {
    // Driven out with a strength of 1000, he stays away until he has 1150. Lands without an entry
    // are never too hard.
    const auto driven = drivenOutWith.find(area);
    return driven != drivenOutWith.end() && Strength() < driven->second * 1.15f;
}

// The furthest land whose steady foe falls in a few seconds.
int LongPlay::BestArea() const {
    // Index 3 looks up foe 4003; with 100 damage a second its life must be below 450. Land 0 is
    // the answer when no other passes, without a check of its own.
    for (int area = Mine().CurrentAreaIndex(); area > 0; area--)
        if (const AIData* steady = Foe((area + 1) * 1000 + 3); steady && steady->HP < Dps() * 4.5f && !IsTooHard(area)) return area;
    return 0;
}

// True only if he stands within near of the place at the end, measured on the ground without
// height. A limit run out, death, a hand or hasEnough may end the walk earlier. The place is
// copied, so callers that follow something moving must call again with a short limit.
bool LongPlay::WalkTo(Vec3 place, float near, double limit, const std::function<bool()>& hasEnough) {
    const double end = player.Played() + limit;
    const auto isThere = [&] { return Distance(Me().Pos().XZ(), place.XZ()) <= near; };
    const auto isOver = [&] { return player.Played() >= end || isThere() || (hasEnough && hasEnough()); };
    while (World() && World()->Player && !Me().IsDeath && !isOver()) {
        if (PointedAt()) {
            player.Pass(0.1);
            return false;
        }
        if (IsAlone()) {
            try {
                // Asked again while he walks: an empty answer lets go of the stick. The 5 seconds
                // more leave it to isOver to end the walk.
                player.Steer(limit + 5, [&](Vec3) -> std::optional<Vec3> {
                    if (!IsAlone() || isOver()) return {};
                    return place;
                });
            } catch (const std::exception& error) {      // it may just be opening; anything else wants to be read
                Tell(error.what());
                player.Pass(0.5);
            }
        } else {                                         // a house or somebody on the way
            player.Pass(0.5);
            if (!IsOnHud() && !Tap("NPCTaskPanel/Root/Get")) LeaveScreens();
        }
    }
    return World() && World()->Player && isThere();
}

void LongPlay::GoHome() {
    doing = "carry home";
    // Ends when he arrives, or earlier once the bag is empty and he has 95 % of his life. If both
    // hold already, he doesn't set out at all.
    WalkTo(Shrine, 0.3f, 150, [] {
        return std::ranges::all_of(Me().TempResources(), [](int carried) { return carried == 0; }) && Me().HP >= Me().FullHP() * 0.95f;
    });
    // The length of the next trip counts from here, even if the way was cut short.
    homeAt = player.Played();
    if (IsAlone()) OpenBoxes();
}

// What lies around him, nearest first; his way leads over it.
void LongPlay::PickUp() {
    // Looks no further than 7 around him and takes 9 seconds at most, so that gathering doesn't
    // replace hunting.
    constexpr float around = 7;
    const double end = player.Played() + 9;
    while (player.Played() < end && IsAlone() && !Me().IsFull()) {
        const CurrencyObj* nearest = nullptr;
        for (const Ref<CurrencyObj>& piece : CurrencyObj::All()) {
            if (!piece) continue;
            const float far = Distance(piece->GetNode().Position(), Me().Pos());
            if (piece->IsLying() && far < around && (!nearest || far < Distance(nearest->GetNode().Position(), Me().Pos())))
                nearest = piece.Get();
        }
        if (!nearest) return;
        // Held by Ref, because the piece may be gone before he gets there, and the checks below
        // still ask for it.
        const Ref<const CurrencyObj> piece = nearest;
        WalkTo(piece->GetNode().Position(), 0.5f, 2, [&] { return !piece || !piece->IsLying(); });
        // A piece that still lies there would be the nearest again, and he would walk to it until
        // the time is up.
        if (piece && piece->IsLying()) return player.Pass(0.1);              // he can't have it
    }
}

bool LongPlay::Hunt(int kind, double seconds) {
    const double end = player.Played() + seconds;
    // The thousands of an ID give the land, one too high: 2003 lives in land 1. Without a kind he
    // picks the land himself.
    const int area = kind ? kind / 1000 - 1 : BestArea();
    if (area > Mine().CurrentAreaIndex() || (kind && IsTooHard(area))) return false;
    const auto flee = [&] {
        // Only a nearly empty bag marks the land as too hard; with a tenth or more in it the trip
        // has paid.
        if (float(Me().ResourcesWeight()) < float(Me().Capacity) * 0.1f) drivenOutWith[area] = Strength();
        GoHome();
        return true;
    };
    while (player.Played() < end && IsAlone() && !PointedAt() && float(Me().ResourcesWeight()) < float(Me().Capacity) * Full) {
        if (Me().HP < Me().FullHP() * 0.35f) return flee();
        BaseEnemy* chosen = nullptr;                     // who pays best for the time that he takes
        float best = 0;
        for (const Ref<BaseEnemy>& foe : World()->AIMaps[size_t(area)]->AIList) {
            if (!foe || foe->IsDeath || foe->IsSleep || !foe->GetNode().IsActive()) continue;
            const AIData* const row = Foe(foe->ID);
            // A wanted kind is taken whatever its life; the caller has weighed that. Otherwise
            // kings are left out, and so is whoever would take more than 25 seconds of blows.
            if (kind ? foe->ID != kind : !row || row->EnemyType == BaseEnemyType::Boss || row->HP > Dps() * 25) continue;
            // In seconds: 10 away at speed 5, with 200 life against 100 damage a second, makes 2 +
            // 2 + 0.5 = 4.5.
            const float effort = Distance(foe->GetNode().Position(), Me().Pos()) / Me().Speed + row->HP / Dps() + 0.5f;
            const float pay = float(row->CoinNum) + 0.6f * float(row->ExpNum), extra = float(row->RewardNum1 + 4 * row->RewardNum2);
            // With 10 coins, 5 experience and an extra of 6, it is 13 * 1.3 / 4.5, about 3.8 a
            // second. The rewards only scale the pay, so a foe without coins and experience is
            // never chosen.
            const float worth = pay * (1 + 0.05f * extra) / effort;
            if (worth > best) {
                best = worth;
                chosen = foe.Get();
            }
        }
        if (!chosen) {
            doing = "wait";
            player.Pass(1);
            // A wanted kind that isn't there gives false, so Act finds something else to do; on a
            // free hunt the waiting was the step.
            return kind == 0;
        }
        const Ref<BaseEnemy> foe = chosen;
        doing = fmt::format("hunt {0}", foe->ID);
        const auto isDone = [&] { return !foe || foe->IsDeath || foe->IsSleep; };
        const float reach = std::max(Reach(), 0.8f + foe->BodyRadius());
        const double limit = player.Played() + 60;
        while (IsAlone() && !PointedAt() && !isDone() && player.Played() < limit) {
            // Three seconds at most, because the foe moves and WalkTo aims at where it stood.
            // Within reach the walk returns at once and the blows go on during the pause.
            if (!WalkTo(foe->GetNode().Position(), reach, 3, isDone) && isDone()) break;
            player.Pass(0.2);
            // A little lower than the limit between fights, so that a fight that is nearly won
            // isn't broken off as early as a new one is refused.
            if (Me().HP < Me().FullHP() * 0.3f) return flee();
        }
        PickUp();
    }
    return true;
}

// Whether the ground there is red, or will be in a moment.
static bool IsRed(Vec3 place, const std::vector<RangeWarning*>& warnings) {
    // Tests the middle and four points around it, so that a place right at the edge of the red
    // isn't taken for good.
    constexpr float foot = 0.6f;
    const auto isInside = [](Vec3 at, const MeshData& mesh) {
        for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
            const Vec3 corners[]{mesh.points[mesh.triangles[i]], mesh.points[mesh.triangles[i + 1]], mesh.points[mesh.triangles[i + 2]]};
            // Tells by the sign on which side of an edge the point lies, seen from above. The same
            // side for all three means inside, whichever way round the triangle is wound.
            const auto side = [&](int from) { return Cross(corners[(from + 1) % 3] - corners[from], at - corners[from]).y > 0; };
            if (side(0) == side(1) && side(1) == side(2)) return true;
        }
        return false;
    };
    return std::ranges::any_of(warnings, [&](const RangeWarning* warning) {
        const auto* const shown = warning->GetNode().Get<MeshRenderer>();
        if (!shown || !shown->Mesh()) return false;
        for (const Vec3 step : {Vec3{}, Vec3{foot, 0, 0}, Vec3{-foot, 0, 0}, Vec3{0, 0, foot}, Vec3{0, 0, -foot}})
            if (isInside(warning->GetNode().Rotation().Inverse() * (place + step - warning->GetNode().Position()), *shown->Mesh()))
                return true;
        return false;
    });
}

// The nearest place that is good, but rather towards the middle of the ring, which a king doesn't leave.
static Vec3 StepTo(Vec3 hero, Vec3 middle, const std::function<bool(Vec3)>& isGood) {
    if (isGood(hero)) return hero;
    constexpr float most = 9, detour = 1.5f;
    float end = most, least = 1e9f;
    Vec3 best = hero;
    // Searches in rings half a unit apart, 16 directions each. The first good ring narrows the
    // search to 1.5 beyond it: a place at 2 with the middle 10 away costs 4.5, one at 3 with the
    // middle 4 away costs 4 and wins. If nothing is good, he stays.
    for (float far = 0.5f; far <= end; far += 0.5f)
        for (int i = 0; i < 16; i++) {
            const Vec3 place = hero + Quat::AboutAxis(Vec3::Up(), float(i) * 22.5f) * Vec3{0, 0, far};
            if (!isGood(place)) continue;
            end = std::min(end, far + detour);
            if (const float cost = far + Distance(place, middle) * 0.25f; cost < least) {
                least = cost;
                best = place;
            }
        }
    return best;
}

static bool IsAwake(int id) {
    const int area = id / 1000 - 1;
    // Must come before the lookup: a land that isn't open yet has no king to fight.
    if (area > Mine().CurrentAreaIndex()) return false;
    return std::ranges::any_of(World()->AIMaps[size_t(area)]->AIList, [&](const Ref<BaseEnemy>& foe) {
        return foe && foe->ID == id && !foe->IsDeath && !foe->IsSleep;
    });
}

// True means that the step is used up, won or lost; false that there was no fight, so that Act
// tries the next thing.
bool LongPlay::Duel(int id) {
    const AIData* const row = Foe(id);
    // Such a fight lasts a minute when one dares it; who has lost comes back stronger.
    const auto lost = failedWith.find(id);
    if (row->HP > Dps() * 85 || (lost != failedWith.end() && Strength() < lost->second * 1.15f)) return false;
    if (!IsAwake(id)) return false;
    // He goes in with an empty bag and nearly full life. That takes time, so whether the king is
    // still awake is checked again in the loop.
    if (Me().ResourcesWeight() > 0 || Me().HP < Me().FullHP() * 0.95f) GoHome();
    for (const Ref<BaseEnemy>& each : World()->AIMaps[size_t(id / 1000 - 1)]->AIList) {
        const Ref<BaseEnemy> foe = each;                 // the list may grow meanwhile
        if (!foe || foe->ID != id || foe->IsDeath || foe->IsSleep) continue;
        doing = fmt::format("fight {0}", foe->ID);
        // Measured before the fight, as this is what failedWith keeps if he loses.
        const float strength = Strength();
        const auto isDone = [&] { return !foe || foe->IsDeath; };
        const Vec3 middle = foe->SpawnArea ? foe->SpawnArea->Center() : foe->GetNode().Position();
        const double limit = player.Played() + 240;
        float left = 1;
        int blows = 0;
        double began = -1;                               // the blow that he sees coming
        const auto whereTo = [&](Vec3 hero) -> std::optional<Vec3> {
            // No direction ends the steering; the loop below then finds out why and deals with it.
            if (isDone() || !IsAlone() || Me().HP < Me().FullHP() * 0.15f || player.Played() > limit) return {};
            left = foe->HP / foe->FullHP();
            const AI* const body = dynamic_cast<const AI*>(foe.Get());
            const bool strikes = body && body->IsPlayingNormalAttack(), isAnnounced = body && body->IsCastingSkill();
            // began marks the start of a blow and is -1 between blows. So a blow that lasts over
            // many calls is counted once, and skills don't count, as strikes is false for them.
            if (!strikes && !isAnnounced) began = -1;
            else if (began < 0) {
                began = player.Played();
                blows += strikes;
            }
            // He steps out of what the ground announces, and out of two blows of three: until they have fallen.
            const double seen = began < 0 ? -1 : player.Played() - began;
            const Vec3 his = foe->GetNode().Position();
            if (seen > Reaction && isAnnounced) {
                // Gathered at each call, since warnings come and go while he runs.
                const std::vector<RangeWarning*> warnings = Scenes::FindAll<RangeWarning>(false);
                return StepTo(hero, middle, [&](Vec3 place) { return !IsRed(place, warnings); });
            }
            // With an AttackTime of 1 second he is out from 0.3 to 0.6 seconds and back for his
            // own blows afterwards. The third blow he takes, so as to lose less time.
            const bool stepsOut = seen > Reaction && blows % 3 != 0 && seen < row->AttackTime * 0.6f;
            if (stepsOut)
                return StepTo(hero, middle, [&](Vec3 place) { return Distance(place.XZ(), his.XZ()) > foe->AttackRange() + 0.2f; });
            // The king heals while nobody is in his ring.
            const bool isInRing = !foe->SpawnArea || Distance(hero.XZ(), middle.XZ()) < foe->SpawnArea->Radius() - 1;
            const float range = Reach() + foe->BodyRadius();
            if (isInRing && Distance(hero.XZ(), his.XZ()) <= range) return hero;
            // On the line from the king to him: at the edge of his reach inside the ring, but only
            // 3 from the king when he is outside, which draws him in.
            return his + (hero - his).Flat().Normalised() * (isInRing ? range : 3.f);
        };
        while (!isDone() && World() && player.Played() < limit) {
            // A hand is followed first, and the fight isn't noted as lost.
            if (PointedAt()) return true;
            if (!World()->Player || Me().IsDeath) {
                player.Pass(2);
                LeaveScreens();
                break;
            }
            if (!IsAlone()) {
                player.Pass(0.6);
                LeaveScreens();
                continue;
            }
            if (Me().HP < Me().FullHP() * 0.15f) {
                GoHome();
                break;
            }
            // Longer than the 240 seconds of the fight, so whereTo ends it and not this limit.
            player.Steer(300, whereTo);
        }
        if (isDone()) {                                  // first the game shows what that means
            for (int i = 0; i < 50 && !IsAlone() && !PointedAt(); i++) player.Pass(0.5);
            PickUp();
            return true;
        }
        // Death, flight at 15 % life and a fight that took too long all end here, and all count as
        // a loss.
        failedWith[id] = strength;
        std::cout << fmt::format("{0:6.1f} min  lost to {1}, who has {2:.0f} % left; attack {3:.0f}, {4:.0f} hit points",
            DataContral::Game->GameTime() / 60.0, id, left * 100, Dps(), Me().FullHP()) << std::endl;
        return true;
    }
    return false;
}

void LongPlay::Act() {
    const TaskData* const task = CurrentTask();
    // The lower bound keeps a capacity of 0 from dividing by zero.
    const float bag = float(Me().ResourcesWeight()) / float(std::max(Me().Capacity, 1));
    if (task && task->Id < FirstKing) {                  // everything is new to him
        if (DataContral::Player->IsBuilt(UnlockBuildType::HomeArea) && bag > 0.6f) return GoHome();
        const Wish wish = NewcomersWish();
        doing = "learn";
        if (wish.place && *wish.place == Shrine) return GoHome();
        // Walks 3 seconds at most, then the step ends and the wish is asked again, as it may have
        // changed by then.
        if (wish.place) WalkTo(*wish.place, wish.near, 3, [] { return PointedAt().has_value(); });
        if (!PointedAt()) PickUp();
        return player.Pass(0.3);
    }
    if (Me().HasSceneBox()) return void(FetchBox());
    if (bag >= Full || (bag > 0.2f && player.Played() - homeAt > LongestTrip)) return GoHome();
    if (Build()) return;
    const int asked = AskedFor(), foe = asked == TaskKind::KillOne ? task->CustomValue : 0;
    if (player.Played() - boxAt > (asked == TaskKind::StoreBox || asked == TaskKind::OpenBox ? SpendEvery : BoxEvery)) {
        // Set before he looks, so that a search without a find also waits.
        boxAt = player.Played();
        if (FetchBox()) return;
    }
    // The next land is worth a fight, also before he is asked for it.
    const int next = Kings[Mine().CurrentAreaIndex()];
    // Unasked, he dares it when its life is below 80 seconds of his damage; when asked, only the
    // limit of 85 in Duel holds.
    if ((asked == TaskKind::OpenArea || Foe(next)->HP < Dps() * 80) && Duel(next)) return;
    if (asked == TaskKind::KillKings) for (const int king : {2108, 1108, 2109, 3108, 4108, 5108, 6108}) if (Duel(king)) return;
    // Kings are fought in a duel; anyone else is hunted for 40 seconds, if 25 seconds of blows are
    // enough for one.
    if (foe && (Foe(foe)->EnemyType == BaseEnemyType::Boss ? Duel(foe) : Foe(foe)->HP < Dps() * 25 && Hunt(foe, 40))) return;
    // Old kings pay well, and he needs their seals; they come back after two hours.
    for (const int king : Kings) if (Foe(king)->HP < Dps() * 35 && IsAwake(king) && Duel(king)) return;
    Hunt(0, 30);
}
