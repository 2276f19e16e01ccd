/*
 * Plays the game for a given stretch of play time and keeps a diary of what was reached when. Run
 * learns from the diary what is old news, then repeats Step, books the time that passed under the
 * current activity and tells new milestones. Step puts what the screen demands first: a pointing
 * hand, then open screens, rewards, spending, and last the lands. Tap and Watch report whether
 * they got through, so that callers can go on or give up. Summary only reads the diary and sets it
 * against the targets.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Touches.h"
#include "game/core/models/GameModel.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/hud/MainTaskTip.h"
#include "game/tower/TowerModel.h"
#include "tools/playtest/LongPlayView.h"

#include <fstream>

constexpr double Reading = 4;                            // seconds, what a lesson says

// ---- his diary lies beside the save, so that it goes on after a restart

// In minutes of play, as docs/balance.md promises.
static const std::map<std::string, int> Targets{
    {"shrine built", 2},    {"forge built", 7},     {"seat 2", 8},              {"area 2 opened", 17},  {"tower opened", 60},
    {"area 3 opened", 75},  {"floor 10", 100},      {"evolution 1", 140},       {"area 4 opened", 170}, {"seat 3", 215},
    {"floor 30", 285},      {"area 5 opened", 360}, {"seat 4", 480},            {"area 6 opened", 660}, {"seat 5", 830},
    {"story told", 1300},   {"seat 6", 1530},       {"floor 100", 1550}};

// A line such as "7.2 forge built" becomes {7.2, "forge built"}; the skipped blank matters,
// because the news must match the keys of Targets. Reading ends at the first line that doesn't
// begin with a number, and a diary that can't be opened comes back empty.
std::vector<LongPlay::Entry> LongPlay::ReadDiary(const std::filesystem::path& save) {
    std::vector<Entry> diary;
    std::ifstream file(save / "diary.txt");
    for (Entry entry; file >> entry.minute && std::getline(file >> std::ws, entry.news);) diary.push_back(entry);
    return diary;
}

std::string LongPlay::Summary(const std::filesystem::path& save) {
    std::string table;
    std::vector<std::pair<double, std::string>> waits;
    double last = 0;
    for (const auto& [minute, news] : ReadDiary(save)) {
        if (const auto target = Targets.find(news); target != Targets.end()) {
            // In percent of the target: a forge built at 8.4 minutes against a target of 7 is +20
            // %, one at 3.5 is -50 %.
            const double late = (minute / target->second - 1) * 100;
            table += fmt::format("\n  {0:24} {1:6.1f} min, target {2:4}: {3:+.0f} %", news, minute, target->second, late);
        }
        // A wait runs from the entry before, the first one from minute 0, so this counts on the
        // diary being in order of time, as Tell appends it.
        waits.emplace_back(minute - last, news);
        last = minute;
    }
    std::ranges::sort(waits, std::greater{});
    for (size_t i = 0; i < waits.size() && i < 3; i++)
        table += fmt::format("\n  {0:.0f} minutes without news before: {1}", waits[i].first, waits[i].second);
    return table;
}

// News goes into told before isRemembering is looked at, so what was merely remembered stays
// silent later too. The stream for the diary lives for one statement: the line is written and the
// file closed even if the run breaks off afterwards.
void LongPlay::Tell(const std::string& news) {
    if (!told.insert(news).second || isRemembering) return;
    const double minute = DataContral::Game->GameTime() / 60.0;
    std::ofstream(player.Here().save / "diary.txt", std::ios::app) << minute << ' ' << news << '\n';
    std::cout << fmt::format("{0:6.1f} min  {1:24} level {2}, power {3:.0f}, attack {4:.0f}", minute, news, Mine().Exp->Rank() + 1,
        PASystem::Inst().GetMainlineCombatPower(), Dps());
    if (const auto target = Targets.find(news); target != Targets.end()) std::cout << ", target " << target->second;
    std::cout << std::endl;
}

// Goes through all that was reached so far after each step and lets Tell drop what is known. So a
// jump over several seats or floors at once still tells them one by one.
void LongPlay::TellMilestones() {
    if (!DataContral::HasWorld()) return;
    constexpr std::pair<UnlockBuildType, const char*> buildings[]{
        {UnlockBuildType::HomeArea, "shrine built"}, {UnlockBuildType::WeaponShop, "forge built"},
        {UnlockBuildType::BoxShop, "treasure house built"}, {UnlockBuildType::Tower, "tower opened"}};
    for (const auto& [type, name] : buildings) if (DataContral::Player->IsBuilt(type)) Tell(name);
    // Areas are counted from 0 in the model and from 1 in the news: index 1 is told as "area 2
    // opened", and the land he starts in is no news.
    for (int area = 1; area <= Mine().CurrentAreaIndex(); area++) Tell(fmt::format("area {0} opened", area + 1));
    for (int seat = 2; seat <= DataContral::Weapon().UnlockFightIndex(); seat++) Tell(fmt::format("seat {0}", seat));
    for (int rank = 1; rank <= DataContral::EvolveSystem().Rank(); rank++) Tell(fmt::format("evolution {0}", rank));
    for (int floor = 10; floor <= DataContral::Tower().HighestClearedFloor(); floor += 10) Tell(fmt::format("floor {0}", floor));
    const int task = CurrentTask() ? CurrentTask()->Id : 0;
    if (DataContral::Task().IsTaskAllFinish()) Tell("story told");
    else if (task > 0 && (task % 10 == 0 || task < FirstKing)) Tell(fmt::format("task {0}", task));
}

static int CountKills() {
    int sum = 0;
    const EnemyCollectionModel& book = DataContral::EnemyCollection();
    for (const AIData* foe : book.Enemies()) sum += book.GetProgress(foe->ID).KillCount;
    return sum;
}

void LongPlay::Run(double minutes, int most) {
    spent.clear();
    adverts = most;
    // Time that passed before this run must not be booked to what he was doing then.
    countedAt = player.Played();
    const std::vector<Entry> diary = ReadDiary(player.Here().save);
    for (const Entry& entry : diary) told.insert(entry.news);
    isRemembering = diary.empty();                       // in a save that was never played so, what is already there is no news
    TellMilestones();
    isRemembering = false;
    const int killsBefore = DataContral::HasWorld() ? CountKills() : 0;
    float earned = 0;
    for (const double end = player.Played() + minutes * 60; player.Played() < end;) {
        const float had = DataContral::HasWorld() ? Money(CurrencyType::Gold) : 0;
        const double start = player.Played();
        Step();
        // The loop ends by play time alone, so a step that passes none would otherwise repeat for
        // ever.
        if (player.Played() == start) player.Pass(0.1);  // he has nothing to do
        // Counts what a step gains on balance: if he earns 100 coins and spends 300 in the same
        // step, it adds 0, not -200.
        if (DataContral::HasWorld()) earned += std::max(0.f, Money(CurrencyType::Gold) - had);
        Count();
        TellMilestones();
    }
    std::cout << fmt::format("{0:6.1f} min  he was about to {1}; task {2}, {3} coins, {4} iron, level {5}, attack {6:.0f}",
        DataContral::Game->GameTime() / 60.0, doing, CurrentTask() ? CurrentTask()->Id : 0, int(Money(CurrencyType::Gold)),
        int(Money(CurrencyType::WeaponStone)), Mine().Exp->Rank() + 1, Dps());
    const double hours = minutes / 60;
    std::cout << fmt::format(", {0:.0f} coins and {1:.0f} kills an hour", earned / hours, (CountKills() - killsBefore) / hours);
    if (most > 0) std::cout << fmt::format(", {0} adverts", most - adverts);
    for (const auto& [what, seconds] : spent) std::cout << fmt::format(", {0} {1:.0f} s", what, seconds);
    std::cout << std::endl;
}

// Adds what has passed to what he was doing.
void LongPlay::Count() {
    // The first word is the heading, so "hunt 2003" and "hunt 3003" add up under "hunt". Without a
    // blank the whole text is taken.
    if (!doing.empty()) spent[doing.substr(0, doing.find(' '))] += player.Played() - countedAt;
    countedAt = player.Played();
}

void LongPlay::Step() {
    constexpr double blink = 0.3;
    if (!World() || !World()->Player || !UIRoot::Inst() || !UIRoot::MainPanel) return player.Pass(blink);
    if (const auto hand = PointedAt()) {
        doing = "follow the hand";
        player.Pass(Reading);
        // The hand may have moved while he read, so it is looked for again; if it has gone, the
        // old place is touched.
        player.Touch(PointedAt().value_or(*hand), 0.05);
        return player.Pass(blink);
    }
    if (!IsOnHud()) {
        if (Tap("NPCTaskPanel/Root/Get")) return;        // who asks for help gets it
        player.Pass(0.6);                                // perhaps it goes by itself, or a hand comes
        if (!PointedAt() && !Watch("LevelUpRewardPanel/Root/ADButton")) LeaveScreens();
        return;
    }
    if (!IsAlone()) return player.Pass(blink);
    for (const MainTaskTip* const task : UIRoot::MainPanel->GetNode().GetAllInChildren<MainTaskTip>())
        if (task->Task() && task->Task()->IsFinish() && Tap(&task->TaskFinishBtn().GetNode())) {
            doing = "take a reward";
            return player.Pass(blink);
        }
    if (player.Played() - spentAt > SpendEvery) {
        Spend();
        // Set after the errands, so the pause is measured from their end, however long they took.
        spentAt = player.Played();
    } else Act();
}

// ---- fingers

bool LongPlay::Tap(Node* control) {
    if (!control || !control->IsActive() || !control->GetRect()) return false;
    const Vec2 point = MiddleOf(*control);
    // What is hit first in the middle of the control must lie on the same branch of the tree,
    // above or below it. Otherwise something covers it and would get the touch instead.
    const std::vector<Node*> hits = Touches::AllAt(point);
    if (hits.empty() || !(hits[0]->IsBelow(*control) || control->IsBelow(*hits[0]))) return false;
    player.Touch(point, 0.05);
    return true;
}

bool LongPlay::Tap(const std::string& place) { return Tap(Playtest::Find(place)); }

bool LongPlay::Watch(Node* advert) {
    // Held by Ref because the offer may vanish while time passes below; Tap then gets null and
    // returns false.
    const Ref<Node> offer = advert;
    if (adverts <= 0 || !offer || !offer->IsActive()) return false;
    // A touch too soon after another in the same place would count as its second tap, so he waits
    // first.
    if (Touches::IsSecondTap(*offer, MiddleOf(*offer))) player.Pass(1.3);
    if (!Tap(offer.Get())) return false;
    player.Pass(0.3);
    // If no advert opened, the offer costs him nothing: adverts goes down only after one was shown
    // and closed.
    if (!IsShown("House")) return false;
    player.Do("wait until shown House/Done is yes");
    player.Do("tap House/Close");
    player.Pass(1.2);
    adverts--;
    return true;
}

bool LongPlay::Watch(const std::string& place) { return Watch(Playtest::Find(place)); }

// Gives up after 12 tries, or as soon as a hand points somewhere, since Step has to follow that.
// Whoever needs the HUD afterwards must check for it.
void LongPlay::LeaveScreens() {
    for (int tries = 0; tries < 12 && !IsOnHud(); tries++) {
        if (const auto out = FindWayOut()) player.Touch(*out, 0.05);
        player.Pass(0.5);
        if (PointedAt()) return;
    }
}
